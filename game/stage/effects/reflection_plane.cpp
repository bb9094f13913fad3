/*
 * Hands the plane and bounds of the floor to the reflection camera once, at the start, and
 * switches that camera with the quality.
 */
#include "game/stage/effects/reflection_plane.h"

#include "game/stage/render/render_camera_reflection.h"

namespace Live {
REGISTER(ReflectionPlane)

void ReflectionPlane::Start() {
  const Ref<MeshRenderer> floor = Object()->Get<MeshRenderer>();
  RenderCameraReflection::SetPlane(Object()->VectorToWorld({0, 1, 0}), Object()->Position(), floor->WorldBounds());
  // Set anew for each camera that draws the floor, because only some have a reflection.
  floor->Drawing.Add(this, [floor](Camera& camera) {
    for (size_t i = 0; i < floor->materials.size(); ++i)
      floor->OwnMaterial(int(i)).Set("_gReflection", RenderCameraReflection::IsFor(camera) ? 1.0f : 0.0f);
  });
}
void ReflectionPlane::Update() { RenderCameraReflection::SetFlag(Quality() > 1); }
void ReflectionPlane::OnDisable() { RenderCameraReflection::SetFlag(false); }
}  // namespace Live
