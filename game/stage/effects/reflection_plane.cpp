#include "game/stage/effects/reflection_plane.h"

#include "game/stage/render/render_camera_reflection.h"

namespace Live {
REGISTER(ReflectionPlane)

void ReflectionPlane::Start() {
  RenderCameraReflection::SetPlane(Object()->VectorToWorld({0, 1, 0}), Object()->Position(),
                                   Object()->Get<MeshRenderer>()->WorldBounds());
}
void ReflectionPlane::Update() { RenderCameraReflection::SetFlag(Quality() > 1); }
void ReflectionPlane::OnDisable() { RenderCameraReflection::SetFlag(false); }
}  // namespace Live
