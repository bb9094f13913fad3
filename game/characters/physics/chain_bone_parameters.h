// The files that tell what swings on a character, and how. Each part of her has three: its bones, how they are linked,
// and the capsules that keep them off the body. A dance, a costume or a place of a dance can have files of its own.
//
//   ChainBoneParameters hair;
//   co_await hair.Load({.part = "001", .owner = "100002", .danceMotionId = 3}, keeper);
//   manager->SetupHair(hair);
#pragma once

#include <optional>

#include "engine/assets.h"
#include "engine/cloth.h"
#include "engine/engine.h"
#include "engine/json.h"

namespace Live {
using namespace engine;

struct ChainBoneParameter {
  int setRootType_ = 0;  // the model with the bone: 0 body, 1 head
  int workType_ = 0;     // 0: the bone's own point keeps off capsules; 1: the cloth to its left neighbour does too
  std::string boneName_;
  // Metres that a point moves in a step of 1/60 s. The drag is a share of its speed.
  float stiffnessForce_ = 0, dragForce_ = 0, radius_ = 0;
  vec3 childOffsetPosition_{0}, gravityVector_{0}, correction_{0};
  std::vector<std::string> legLocatorNames_, capsuleNames_;
  bool isUseRestriction_ = false;
  float angleRestriction_ = 0;  // in degrees from where the motion points
  float gravityForce_ = 0;
  bool isUseGravity_ = false, isNotWorkXAxis_ = false, isNotWorkYAxis_ = false, isNotWorkZAxis_ = false;
  bool isUseAngleRestrictionByParentDirection_ = false;
  float parentDirectionAngleRestriction_ = 0;  // in degrees from the forward direction of the hips or the neck
  // Where the bone and its locators belong when the model lacks them.
  std::string parentName_;
  vec3 localPosition_{0};
  vec4 localRotation_{0, 0, 0, 1};
  vec3 localScale_{1};
  std::vector<std::string> locatorParentNames_;
  std::vector<vec3> locatorLocalPositions_;
  std::vector<vec4> locatorLocalRotations_;
  FIELDS(ChainBoneParameter, setRootType_, workType_, boneName_, stiffnessForce_, dragForce_, radius_,
         childOffsetPosition_, gravityVector_, correction_, legLocatorNames_, capsuleNames_, isUseRestriction_,
         angleRestriction_, gravityForce_, isUseGravity_, isNotWorkXAxis_, isNotWorkYAxis_, isNotWorkZAxis_,
         isUseAngleRestrictionByParentDirection_, parentDirectionAngleRestriction_, parentName_, localPosition_,
         localRotation_, localScale_, locatorParentNames_, locatorLocalPositions_, locatorLocalRotations_)
};
struct ChainlinkParameter {
  std::string selfName_, parentName_, childName_, rightName_, leftName_;
  float rightLength_ = 0, leftLength_ = 0;
  FIELDS(ChainlinkParameter, selfName_, parentName_, childName_, rightName_, leftName_, rightLength_, leftLength_)
};
struct CapsuleColliderParameter {
  int setRootType_ = 0;
  std::string boneName_, childBoneName_;
  float radious_ = 0;
  vec3 offsetPosition_{0};
  FIELDS(CapsuleColliderParameter, setRootType_, boneName_, childBoneName_, radious_, offsetPosition_)
};
// A piece of cloth. Each of its strands is the line of first children below a joint.
struct ClothLocator {
  std::string boneName_, legLocatorBoneName_, parentLegLocatorBoneName_;
  vec3 localPosition_{0};  // when the model lacks the locator
  FIELDS(ClothLocator, boneName_, legLocatorBoneName_, parentLegLocatorBoneName_, localPosition_)
};
struct ClothParameter {
  int setRootType_ = 0;
  std::vector<std::string> strands_;
  bool isRing_ = false;
  std::vector<std::string> innerCapsuleNames_, capsuleNames_;  // inner ones stay under the cloth
  std::vector<ClothLocator> locators_;
  float rotationBias_ = 0, endBoneRotationBias_ = 1;
  ClothSettings cloth_;
  FIELDS(ClothParameter, setRootType_, strands_, isRing_, innerCapsuleNames_, capsuleNames_, locators_, rotationBias_,
         endBoneRotationBias_, cloth_)
};
template <class Record> struct ParameterInformation {
  std::vector<Record> parameters_;
  FIELDS(ParameterInformation, parameters_)
};

// The components of the names of a part's files.
struct PartFiles {
  std::string part;   // "007" for her hair, "cos00000123_slim" for a costume, "acc00000005"
  std::string owner;  // the costume for hair, else the character: "007"
  int danceMotionId = -1, dancePositionIndex = -1;

  // The names of a file, the most specific one first. Kinds are "ChainBone", "ChainLink" and "Capsule".
  std::vector<std::string> Names(std::string_view kind) const;
  std::string KeyOf(const std::string& name) const;
  std::vector<std::string> Keys() const;  // of those that Load reads
};

struct ChainBoneParameters : Thing {
  std::optional<ParameterInformation<ChainBoneParameter>> bones;  // empty: there is no such file
  std::optional<ParameterInformation<ChainlinkParameter>> links;
  std::optional<ParameterInformation<CapsuleColliderParameter>> capsules;
  std::optional<ParameterInformation<ClothParameter>> cloths;

  // Reads the files that exist. Without a file the values stay.
  // The files stay in memory as long as the keeper.
  Task Load(PartFiles files, Ref<Thing> keeper);
};
}  // namespace Live
