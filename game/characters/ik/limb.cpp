/*
 * Solves a limb of two bones: it finds the joint from the triangle of both lengths and the
 * distance to the point, then turns upper and lower bone in that order. Lengths stay as they are.
 */
#include "game/characters/ik/limb.h"

#include <cmath>
#include <tuple>

#include <glm/geometric.hpp>

#include "engine/cached_places.h"

namespace Live {
// The part of v that is at a right angle to the way.
static vec3 Across(const vec3& v, const vec3& way) { return v - way * glm::dot(v, way); }

void Limb::Reach(const vec3& point, const vec3* bendTo, float bendWeight) const {
  const auto [root, joint, tip, endRotation] = [this] {
    const CachedPlaces cached;
    return std::tuple(upper->Position(), lower->Position(), end->Position(), end->Rotation());
  }();
  const float first = glm::distance(root, joint), second = glm::distance(joint, tip);
  const vec3 way = Normal(point - root);
  if (first <= 0 || second <= 0 || way == vec3(0)) return;
  const float distance =
      Clamp(glm::distance(root, point), std::abs(first - second) * 1.001f, (first + second) * 0.999f);

  vec3 bend = Normal(Across(joint - root, way));
  if (bendTo) bend = Normal(Across(Lerp(bend, Normal(Across(*bendTo - root, way)), bendWeight), way));
  // By the law of cosines: lengths 0.3 and 0.3 at distance 0.4 give 0.2 along the way and a joint
  // 0.224 beside it.
  const float along = (first * first - second * second + distance * distance) / (2 * distance);
  const vec3 newJoint = root + way * along + bend * std::sqrt(std::max(first * first - along * along, 0.0f));
  upper->SetRotation(FromTo(joint - root, newJoint - root) * upper->Rotation());
  // Read again, since turning the upper bone moved the joint.
  const vec3 now = lower->Position();
  lower->SetRotation(FromTo(end->Position() - now, root + way * distance - now) * lower->Rotation());
  // The turned parents have carried the tip's rotation along.
  end->SetRotation(endRotation);
}
}  // namespace Live
