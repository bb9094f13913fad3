// Makes the files of a skirt from the cloth of a modelling tool: a mesh whose points are joints.
//
//   ChainBoneParameters skirt;
//   MakeChainBones(cloth, parameter, colliders, *body, skirt);
//   Save(skirt, {.part = "cos00000123_slim"}, "content/figures/swing/");
#pragma once

#include "game/characters/physics/chain_bone_parameters.h"

namespace Live {
struct ClothMeshInformation {
  std::string boneName_, parentBoneName_;
  int index_ = 0;
  vec3 position_{0}, normal_{0}, originalLocalPosition_{0};
  vec4 originalLocalRotation_{0, 0, 0, 1};
  std::vector<int> indcices_;  // of triangles
  vec3 legRocatorWorldPosition_{0};
  // An empty parent of the locator means the leg on its side: "_R_" in its name is the right one.
  std::string legLocatorBoneName_, parentLegLocatorBoneName_;
  FIELDS(ClothMeshInformation, boneName_, index_, position_, normal_, originalLocalRotation_, originalLocalPosition_,
         parentBoneName_, indcices_, legRocatorWorldPosition_, legLocatorBoneName_, parentLegLocatorBoneName_)
};
struct ClothMeshInformations {
  std::string parentBoneName_;
  float endBoneRotatBias_ = 0, rotationBias_ = 1;
  std::vector<ClothMeshInformation> vertexInfomations_;
  float boundingSphereRadious_ = 0;
  FIELDS(ClothMeshInformations, parentBoneName_, endBoneRotatBias_, rotationBias_, vertexInfomations_,
         boundingSphereRadious_)
};
struct ClothParameter {
  float bendingStiffness_ = 0, damping_ = 0;  // from 0 to 1
  bool useGravity_ = true;
  FIELDS(ClothParameter, bendingStiffness_, damping_, useGravity_)
};
struct ClothCollider {
  std::string boneName_;
  vec3 center_{0};
  float radious_ = 0, height_ = 0;
  FIELDS(ClothCollider, boneName_, center_, radious_, height_)
};
struct ClothColliderParameter {
  std::vector<ClothCollider> sphereParameters_, capsuleParameters_;
  FIELDS(ClothColliderParameter, sphereParameters_, capsuleParameters_)
};

// Joints and locators that the body lacks are described so that they are made with the bones. A capsule reaches to the
// next joint.
void MakeChainBones(const ClothMeshInformations& cloth, const ClothParameter& parameter,
                    const ClothColliderParameter& colliders, const GameObject& body, ChainBoneParameters& into);
// Writes the general files of this part into the folder. False: one of them could not be written.
bool Save(const ChainBoneParameters& parameters, const PartFiles& files, const std::string& folder);
}  // namespace Live
