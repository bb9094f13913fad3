/*
 * Turns the points and colliders of a cloth into bone, link and capsule records, and writes such
 * records as JSON. MakeChainBones collects the capsules first, because each bone lists their
 * names, then makes one bone and one link per point. The neighbours in a link come from comparing
 * the points with each other, while the body supplies the transforms and child names that the
 * cloth data lacks.
 */
#include "game/characters/physics/cloth_authoring.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>

#include "engine/files.h"

namespace Live {
using Points = std::vector<ClothMeshInformation>;

// Null means that the parent is not a point of the cloth, which is how the top of a strand is
// recognised. The result points into the vector, so it holds only while the vector is unchanged.
static const ClothMeshInformation* Above(const Points& points, const ClothMeshInformation& point) {
  const auto found = std::ranges::find(points, point.parentBoneName_, &ClothMeshInformation::boneName_);
  return found == points.end() ? nullptr : &*found;
}

// The points beside each one are those of the same height in the next strands around her, the left one first.
static std::pair<std::string, std::string> Beside(const Points& points, const ClothMeshInformation& point) {
  // The count includes the point itself: 1 for the top of a strand, 2 for its child.
  const auto depth = [&](const ClothMeshInformation* at) {
    int above = 0;
    while (at && above < int(points.size())) at = Above(points, *at), ++above;  // a circle of names ends too
    return above;
  };
  // The angle is 0 towards +z and grows towards +x, where it is a quarter turn.
  const auto angle = [](const ClothMeshInformation& at) { return std::atan2(at.position_.x, at.position_.z); };
  std::vector<const ClothMeshInformation*> ring;
  for (const ClothMeshInformation& other : points)
    if (depth(&other) == depth(&point)) ring.push_back(&other);
  std::ranges::stable_sort(ring, {}, [&](const ClothMeshInformation* at) { return angle(*at); });
  // This compares addresses, not names, so the point must be an element of the vector and not a
  // copy.
  const size_t here = size_t(std::ranges::find(ring, &point) - ring.begin());
  // With two points left and right would be the same one, and a single point would neighbour
  // itself.
  if (ring.size() < 3) return {};
  // The ring closes on itself: of four points, the one at 3 has 0 on its left and 2 on its right.
  // Adding the size before taking 1 keeps the unsigned index from wrapping below zero at 0.
  return {ring[(here + 1) % ring.size()]->boneName_, ring[(here + ring.size() - 1) % ring.size()]->boneName_};
}

static void AddLocator(const ClothMeshInformation& point, const GameObject& body, ChainBoneParameter& bone) {
  if (point.legLocatorBoneName_.empty()) return;
  const bool isRight = point.legLocatorBoneName_.find("_R_") != std::string::npos;
  const std::string leg = isRight ? "Right_Up_Leg" : "Left_Up_Leg";
  // A locator name without "_R_" counts as left. The side matters only when the point names no
  // parent of its own.
  const std::string& parent = point.parentLegLocatorBoneName_.empty() ? leg : point.parentLegLocatorBoneName_;
  const Ref<GameObject> there = body.GetBelow(parent);
  bone.legLocatorNames_ = {point.legLocatorBoneName_};
  bone.locatorParentNames_ = {parent};
  // The world position is stored relative to the parent, so the body must stand in the pose the
  // position was taken in. If the body lacks the parent, the locator sits at its origin.
  bone.locatorLocalPositions_ = {there ? there->PointToLocal(point.legRocatorWorldPosition_) : vec3(0)};
  bone.locatorLocalRotations_ = {{0, 0, 0, 1}};
}

void MakeChainBones(const ClothMeshInformations& cloth, const ClothParameter& parameter,
                    const ClothColliderParameter& colliders, const GameObject& body, ChainBoneParameters& into) {
  constexpr float gravity = 0.0006f, radius = 0.014f;
  const Points& points = cloth.vertexInfomations_;
  // Records from an earlier call are dropped here, while cloths keeps its value.
  into.bones.emplace();
  into.links.emplace();
  into.capsules.emplace();
  std::vector<std::string> capsules;
  for (const auto* list : {&colliders.sphereParameters_, &colliders.capsuleParameters_})
    for (const ClothCollider& one : *list) {
      const Ref<GameObject> bone = body.GetBelow(one.boneName_);
      // A collider with a height reaches to the first child of its bone. One without a height
      // starts and ends at the same bone, and only then is its centre used as the offset.
      const Ref<GameObject> next = bone && one.height_ > 0 ? bone->Child(0) : bone;
      // Each bone name gets one capsule at most. Spheres come first in the list, so a sphere wins
      // over a capsule on the same bone.
      if (!next || std::ranges::find(capsules, one.boneName_) != capsules.end()) continue;
      capsules.push_back(one.boneName_);
      into.capsules->parameters_.push_back({.boneName_ = one.boneName_,
                                            .childBoneName_ = next->name,
                                            .radious_ = one.radious_,
                                            .offsetPosition_ = one.height_ > 0 ? vec3(0) : one.center_});
    }
  for (const ClothMeshInformation& point : points) {
    const auto child = std::ranges::find(points, point.boneName_, &ClothMeshInformation::parentBoneName_);
    // The stiffness grows with the distance to the first child: a bending stiffness of 0.5 and a
    // length of 0.1 give 0.05. The last point of a strand has no child and gets 0.
    const float length = child == points.end() ? 0 : glm::length(child->originalLocalPosition_);
    ChainBoneParameter bone{.workType_ = 1,
                            .boneName_ = point.boneName_,
                            .stiffnessForce_ = parameter.bendingStiffness_ * length,
                            .dragForce_ = parameter.damping_,
                            .radius_ = radius,
                            .gravityVector_ = {0, -1, 0},
                            .capsuleNames_ = capsules,
                            .gravityForce_ = gravity,
                            .isUseGravity_ = parameter.useGravity_,
                            .parentName_ = point.parentBoneName_,
                            .localPosition_ = point.originalLocalPosition_,
                            .localRotation_ = point.originalLocalRotation_};
    // The locator of a joint leads the bone whose tip it is.
    if (child != points.end()) AddLocator(*child, body, bone);
    into.bones->parameters_.push_back(std::move(bone));
    const auto [left, right] = Beside(points, point);
    const ClothMeshInformation* const above = Above(points, point);
    into.links->parameters_.push_back({.selfName_ = point.boneName_,
                                       .parentName_ = above ? above->boneName_ : "",
                                       .childName_ = child == points.end() ? "" : child->boneName_,
                                       .rightName_ = right,
                                       .leftName_ = left});
  }
}

bool Save(const ChainBoneParameters& parameters, const PartFiles& files, const std::string& folder) {
  // A missing set of records counts as written. The first failed write stops the rest, but files
  // written before it remain. The folder is joined to the name as it is, so it must end with a
  // separator.
  const auto write = [&](std::string_view kind, const auto& records) {
    return !records || Files::Write(folder + files.Names(kind).back() + ".json", ToJson(*records));
  };
  return write("ChainBone", parameters.bones) && write("ChainLink", parameters.links) &&
         write("Capsule", parameters.capsules);
}
}  // namespace Live
