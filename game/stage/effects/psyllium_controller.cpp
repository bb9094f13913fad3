/*
 * Builds the audience as one mesh and animates it through a small texture. Fill comes first: it
 * places the people, gives each area flag a row in areaInfos_ and makes the texture. The static
 * setters only change those rows, on the controller that was filled last, and OnUpdate turns them
 * into pixels in every frame. The mesh itself stays as it is, so the row numbers in its vertices
 * must stay valid.
 */
#include "game/stage/effects/psyllium_controller.h"

#include <algorithm>
#include <cmath>

#include <glm/gtc/packing.hpp>

#include "engine/log.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(PsylliumController)

// People of an area swing in eight groups, some a little early and some a little late. Each group has two pixels: where
// the stick points, and where the hand is. The last pixel of an area is its color.
static constexpr int kGroups = 8, kPixels = 2 * kGroups + 1;
// Multiples of the timerDelay of a movement: with 0.05, the first group is 0.05 beats or seconds
// behind and the seventh as much ahead.
static constexpr float kEarly[kGroups] = {-1, 0.43f, -0.14f, 0.71f, -0.71f, 0.14f, 1, -0.43f};

static float Uniform(std::minstd_rand& random, float from, float to) {
  return from + (to - from) * float(random() - random.min()) / float(random.max() - random.min());
}

std::vector<vec3> PsylliumArea::GetAreaPoints(const GameObject& square, std::minstd_rand* random) const {
  constexpr size_t most = 20000;
  const vec3 size(std::abs(square.localScale.x), 1, std::abs(square.localScale.z));
  std::vector<vec3> points;
  // The spans are tested before they divide. The quotient estimates the number of people: 2 m by 2
  // m at 0.00001 m would be 40 billion.
  if (widthSpan <= 0 || depthSpan <= 0 || size.x * size.z / widthSpan / depthSpan > float(most)) {
    LogWarning("{0}: nobody can stand {1} m by {2} m apart", object, widthSpan, depthSpan);
    return points;
  }
  const vec2 step(widthSpan / size.x, depthSpan / size.z);
  // In units of the square, which reaches from -0.5 to 0.5. Half of what the steps leave over goes
  // to each side: 3.5 m with a span of 1 m leaves 0.5 m, so the first row is at -1.75 + 0.25 =
  // -1.5 m.
  const vec2 first = vec2(std::fmod(1, step.x), std::fmod(1, step.y)) * 0.5f - 0.5f;
  // A little more than half, so that rounding does not lose the last row when the span fits
  // exactly.
  constexpr float edge = 0.5001f;
  for (float z = first.y; z <= edge; z += step.y)
    for (float x = first.x; x <= edge; x += step.x) {
      vec2 aside(0);
      if (random) aside.x = Uniform(*random, -widthRandom, widthRandom);
      if (random) aside.y = Uniform(*random, -depthRandom, depthRandom);
      points.push_back(square.PointToWorld({x + aside.x / size.x, 0, z + aside.y / size.z}));
    }
  return points;
}

// A vertex has the position of the hand, its corner, the number of its group and area, and two random numbers.
void PsylliumController::AddStick(const vec3& hand, size_t area, std::minstd_rand& random) {
  const Color color = defaultColors[random() % defaultColors.size()];
  const auto group = float(random() % kGroups);
  const vec4 chance(Uniform(random, 0, 1), Uniform(random, -1, 1), 0, 0);
  const auto first = uint32_t(sticks_->positions.size());
  // All three vertices are at the hand; only the corners differ. This triangle is just large
  // enough to cover the square from 0 to 1.
  for (const vec2 corner : {vec2(0, 0), vec2(0, 2), vec2(2, 0)}) {
    sticks_->positions.push_back(hand);
    sticks_->colors.push_back(color);
    sticks_->uv[0].push_back({corner, group, float(area)});
    sticks_->uv[1].push_back(chance);
  }
  for (const uint32_t i : {0u, 1u, 2u}) sticks_->triangles[0].push_back(first + i);
}

void PsylliumController::Fill(const GameObject& stage, const std::vector<PsylliumArea>& areas) {
  instance_ = this;
  animations_.emplace();
  sticks_ = Own(new Mesh);
  areaInfos_.clear();
  // AddStick picks a color with a remainder of the list's size, so the list must not be empty.
  if (defaultColors.empty()) defaultColors.assign(std::begin(Look::lines), std::end(Look::lines));
  std::minstd_rand random(5);  // the same people come to every concert
  for (const PsylliumArea& area : areas) {
    const Ref<GameObject> square = stage.GetBelow(area.object);
    if (!square) {
      LogWarning("There is no audience area {0}", area.object);
      continue;
    }
    // Areas with the same flag share a row. New rows go to the end, as sticks already made hold
    // the numbers of the earlier ones.
    auto info = std::ranges::find(areaInfos_, area.flag, &AreaInfo::flag);
    if (info == areaInfos_.end()) info = areaInfos_.insert(info, {.flag = area.flag});
    for (const vec3& hand : area.GetAreaPoints(*square, &random))
      AddStick(hand, size_t(info - areaInfos_.begin()), random);
  }
  sticks_->Changed();
  sticks_->bounds.size += vec3(2);  // for arms that swing
  mesh = sticks_;
  materials = {BuiltIn<Material>("stages/light-stick")};
  info_.resize(kPixels * areaInfos_.size());
  // Without a texture OnUpdate does nothing.
  if (info_.empty()) return;
  infoTexture_ = Texture::Make(kPixels, int(areaInfos_.size()), Pixels::Rgba16F, std::as_bytes(std::span(info_)));
  // Neighboring pixels hold unrelated things, such as a direction and a place, and must not be
  // blended.
  infoTexture_->isSmooth = false;
  OwnMaterial().Set("_InfoTex", infoTexture_);
}

void PsylliumController::Begin() {
  // Everything but the flag goes back to its default; a color rate of 0 leaves people their own
  // colors.
  for (AreaInfo& area : areaInfos_) area = {.flag = area.flag};
  SetAreaAnimation(All, "SwingH", 0);
}

void PsylliumController::SetAreaAnimation(int areaFlag, std::string_view name, double since) {
  if (!instance_ || !instance_->animations_) return;
  const int animation = instance_->animations_->Find(name);
  if (animation < 0) return LogWarning("Nobody in the audience knows the movement \"{0}\"", name);
  // The flags are bits: Floor1F, 7, reaches the areas 1, 2 and 4.
  for (AreaInfo& area : instance_->areaInfos_)
    if ((area.flag & areaFlag) && area.animation != animation) {  // else they keep their rhythm
      area.animation = animation;
      area.since = since;
    }
}

void PsylliumController::SetAreaColor(int areaFlag, ColorMode mode, float rate, const Color& color) {
  if (!instance_) return;
  for (AreaInfo& area : instance_->areaInfos_)
    if (area.flag & areaFlag) {
      area.colorRate = mode == ColorMode::Simple ? Clamp01(rate) : 0;
      area.color = color;
    }
}
void PsylliumController::SetDispFlag(bool isVisible) {
  if (instance_) instance_->isVisible = isVisible;
}

void PsylliumController::OnUpdate(double seconds) {
  if (!infoTexture_) return;
  // The order must match the layout of a row: eight pairs and one color, 17 pixels for each area.
  auto pixel = info_.begin();
  for (const AreaInfo& area : areaInfos_) {
    const PsylliumAnimationData& data = (*animations_)[area.animation];
    // At 120 beats a minute, a movement that began at 12.5 is at beat 3 when the song is at 14.
    const double time = (seconds - area.since) * (data.bpmLink ? beatsPerMinute / 60 : 1);
    for (const float early : kEarly) {
      const auto pose = animations_->At(area.animation, time + early * data.timerDelay);
      *pixel++ = glm::packHalf4x16(vec4(pose.up, pose.rootRate));
      *pixel++ = glm::packHalf4x16(vec4(pose.move, 0));
    }
    *pixel++ = glm::packHalf4x16(vec4(vec3(area.color), area.colorRate));
  }
  infoTexture_->Write(std::as_bytes(std::span(info_)));
}
}  // namespace Live
