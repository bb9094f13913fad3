// Moves everything that swings on a character: hair, skirt, accessories. It moves in those frames in which
// `isExecuteUpdate` was set: the manager of the characters sets it in every frame, unless they are paused.
#pragma once

#include <array>

#include "game/characters/physics/chain_bone_factory.h"
#include "game/characters/physics/cloth_bones.h"
#include "game/frame_order.h"

namespace Live {
class ChainBoneManager : public Component {
  FIELDS_OF(ChainBoneManager, Component, debugChainBones_, leftUpLegTransform_, rightUpLegTransform_)

 public:
  static constexpr int frameOrder = FrameOrder::chainBones;
  static inline bool enableAll = true;
  bool isExecuteUpdate = true;
  ModelRoots roots;

  // Each takes the place of the former bones of this part.
  void SetupHair(const ChainBoneParameters& parameters) { SetUp(Hair, parameters); }
  void SetupBody(const ChainBoneParameters& parameters) { SetUp(Skirt, parameters); }
  void SetupAccessory(const ChainBoneParameters& parameters) { SetUp(Accessory, parameters); }
  void SetupAccessory2nd(const ChainBoneParameters& parameters) { SetUp(Microphone, parameters); }
  void AutoSetUp();  // finds a skirt by the names of its bones
  // Bones of other components, which it moves after hers.
  void SetOtherChainBones(std::vector<ChainBones> lists);
  const ChainBones& SkirtBones() const { return parts_[Skirt].bones; }
  const std::vector<Ref<ClothBones>>& Cloths() const { return cloths_; }
  const std::vector<Ref<CapsuleCollider>>& Capsules() const { return capsules_; }
  Ref<ChainBone> GetChainBone(std::string_view name) const;

  // For a body that has jumped to another place or pose: everything hangs at rest, and feels her movements more and
  // more during this time.
  void ResetRotation(float duration = 0.4f);
  void ResetGravityLocatorParameter();  // removes the changes of a song, also those of skirts
  void RestInitializeSpringRotation(float duration) {
    ResetGravityLocatorParameter();
    ResetRotation(duration);
  }
  void AllChainBoneFixDown(float duration);  // everything hangs at rest for so long
  void OnEnable() override {
    if (!moving_.empty()) ResetRotation();  // the animator of a body that was hidden begins anew
  }
  void Start() override { Gather(); }
  void LateUpdate() override;

 private:
  enum PartName { Hair, Skirt, Accessory, Microphone, Count };
  struct Part {
    ChainBones bones;
    std::vector<Ref<ClothBones>> cloths;
  };
  void SetUp(PartName name, const ChainBoneParameters& parameters);
  void Gather();
  void BlendLegs();
  void Step(float share, float weight);

  std::array<Part, Count> parts_;
  std::vector<Ref<ChainBone>> debugChainBones_;  // of a template
  std::vector<ChainBones> otherChainBonesList_;
  ChainBones moving_;                    // all that have a tip
  std::vector<Ref<ClothBones>> cloths_;  // of all parts
  std::vector<Ref<CapsuleCollider>> capsules_;
  float due_ = 0;     // steps of 1/60 s
  float weight_ = 1;  // how much of her movements is felt
  Tween weightTween_;
  TaskHandle fixing_;
  bool hasJumped_ = true;
  // In a template, thighs that come from their rest into a first step.
  Ref<GameObject> leftUpLegTransform_, rightUpLegTransform_;
  float blendTime_ = 0;
};
}  // namespace Live
