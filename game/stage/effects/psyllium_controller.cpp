#include "game/stage/effects/psyllium_controller.h"

#include "engine/camera.h"

namespace Live {
REGISTER(PsylliumController)

static constexpr const char* kNames[] = {"Floor1FL", "Floor1FC", "Floor1FR", "Floor2FL", "Floor2FC", "Floor2FR"};
static constexpr const char* kColors[] = {"_Color0", "_Color1", "_Color2", "_Color3", "_Color4", "_Color5"};
static constexpr float kSeatWidth = 0.55f, kRowDistance = 0.8f;  // metres

// The shader turns each stick towards the camera. A vertex has the position of the hand, its corner of the stick, the
// delay of this person, and the number of the area.
void PsylliumController::AddArea(const GameObject& area, int number) {
  const vec3 size = area.localScale, middle = area.Position();
  for (float z = -size.z / 2; z < size.z / 2; z += kRowDistance)
    for (float x = -size.x / 2; x < size.x / 2; x += kSeatWidth) {
      const vec3 hand = middle + vec3(x + RandomFloat(-0.18f, 0.18f), 0, z + RandomFloat(-0.2f, 0.2f));
      const float delay = RandomFloat(0, 1);
      const auto first = uint32_t(sticks_->positions.size());
      for (const vec2 corner : {vec2(-1, 0), vec2(-1, 1), vec2(1, 1), vec2(1, 0)}) {
        sticks_->positions.push_back(hand);
        sticks_->uv[0].push_back({corner, delay, float(number)});
      }
      for (const uint32_t i : {0u, 1u, 2u, 0u, 2u, 3u}) sticks_->triangles[0].push_back(first + i);
    }
}

void PsylliumController::Fill(const GameObject& stage) {
  instance_ = this;
  sticks_ = Own(new Mesh);
  for (int i = 0; i < kAreas; ++i)
    if (const Ref<GameObject> area = stage.GetBelow(kNames[i])) AddArea(*area, i);
  sticks_->Changed();
  mesh = sticks_;
  materials = {BuiltIn<Material>("stages/light-stick")};
}

void PsylliumController::SetAreaAnimation(int, const std::string&) {}

void PsylliumController::SetAreaColor(int areaFlag, ColorMode, float, const Color& color) {
  constexpr int flags[kAreas] = {Floor1F_L, Floor1F_C, Floor1F_R, Floor2F_L, Floor2F_C, Floor2F_R};
  if (!instance_) return;
  for (int i = 0; i < kAreas; ++i)
    if (areaFlag & flags[i]) instance_->OwnMaterial().Set(Id(std::string_view(kColors[i])), color);
}
void PsylliumController::SetDispFlag(bool isVisible) {
  if (instance_) instance_->isVisible = isVisible;
}

void PsylliumController::OnUpdate(double seconds) {
  constexpr double firstBeat = 0.5;
  OwnMaterial().Set("_Beat", float((seconds - firstBeat) * Bpm / 60));
}
}  // namespace Live
