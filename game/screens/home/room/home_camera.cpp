#include "game/screens/home/room/home_camera.h"

#include <glm/geometric.hpp>

#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(HomeCamera)
REGISTER(RoomField)

// How far along a ray it comes within `radius` of the line between two points; none when it passes by.
static std::optional<float> Meet(const vec3& from, const vec3& way, const vec3& a, const vec3& b, float radius) {
  std::optional<float> nearest;
  constexpr int steps = 4;
  for (int i = 0; i <= steps; ++i) {
    const vec3 to = Lerp(a, b, float(i) / steps) - from;
    const float along = glm::dot(to, way), aside = glm::dot(to, to) - along * along;
    if (along > 0 && aside < radius * radius && (!nearest || along < *nearest)) nearest = along;
  }
  return nearest;
}

bool HomeCamera::DepartureRayAndHitAction(vec2 pixels) {
  constexpr float headRadius = 0.17f, bodyRadius = 0.19f;
  const vec3 from = Object()->Position();
  const vec3 way = RenderUtil::ScreenPointToRay(*Object()->Get<Camera>(), pixels);
  float nearest = 500;
  BodyTouch part = BodyTouch::Head;
  int id = 0;
  const auto test = [&](BodyTouch touched, int whose, const std::optional<float>& distance) {
    if (!distance || *distance >= nearest) return;
    nearest = *distance;
    part = touched;
    id = whose;
  };
  for (const Ref<CharacterUnit>& unit : RenderSystem::Instance()->GetCharacterManager()->characterUnits) {
    if (!unit->body || !unit->IsVisible()) continue;
    const Ref<GameObject> head = unit->Bone("Head"), hips = unit->Bone("Hips");
    const vec3 middle = head->PointToWorld({0, 0.12f, 0});
    // The body ends below the chin, so that it never stands before the face.
    const vec3 chest = head->Position() - Normal(head->Position() - hips->Position()) * bodyRadius;
    test(BodyTouch::Head, unit->CharacterIndex, Meet(from, way, middle, middle, headRadius));
    test(BodyTouch::Body, unit->CharacterIndex, Meet(from, way, hips->Position(), chest, bodyRadius));
  }
  if (id) Hit(part, id);
  return id;
}
}  // namespace Live
