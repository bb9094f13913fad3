#include "gallery/face_camera.h"

#include "game/stage/render_system.h"

namespace Gallery {
REGISTER(FaceCamera)

void FaceCamera::Awake() {
  if (!picture_) return;
  film_ = Texture::Target(320, 320, Pixels::Rgb565, 16, 4);  // alpha holds the glow
  camera_->target = picture_->texture = film_;
}
void FaceCamera::LateUpdate() {
  if (!Live::RenderSystem::Exist()) return;
  const auto unit = Live::RenderSystem::Instance()->GetCharacterManager()->GetFormationCharacter(position);
  const Ref<GameObject> head = unit && unit->body ? unit->Bone("Head") : nullptr;
  if (!head) return;
  const vec3 face = head->PointToWorld({0, 0.08f, 0});
  camera_->Object()->SetPosition(head->PointToWorld({0, 0.08f, 1}));
  camera_->Object()->LookAt(face);
}
}  // namespace Gallery
