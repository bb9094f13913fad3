#include "game/characters/physics/swing_events.h"

#include "game/live/data/event_type.h"

namespace Live {
namespace {
struct SkirtEvent {
  int clothTargetId = 0;
  std::vector<uint8_t> affectEnables_, bonePositionEnables_, boneRotationEnables_, endBoneRotationBiasEnables_;
  std::vector<float> boneBlendRate, boneBlendRateBlendTimes_, endBoneRotationBiases_, endBoneBlendRateBlendTimes_;
  std::vector<int> boneBlendTimeEasingTypes_, endBoneBlendTimeEasingTypes_;
  std::vector<vec3> boneLocalPositions_, boneLocalRotations_;
  float clothLocatorLocalPositionTweenDuration_ = 0, clothLocatorLocalRotationTweenDuration_ = 0;
  int clothLocatorLocalPositionTweenType_ = 0, clothLocatorLocalRotationTweenType_ = 0;
  float clothRotationBias_ = 0, clothEnableBlendTime_ = 0;
  bool clothEnable_ = false, realClothEnable_ = false, clothIsExecuteAllLocatorReset_ = false;
  FIELDS(SkirtEvent, clothTargetId, affectEnables_, bonePositionEnables_, boneRotationEnables_, boneBlendRate,
         boneBlendRateBlendTimes_, boneBlendTimeEasingTypes_, boneLocalPositions_, boneLocalRotations_,
         clothLocatorLocalPositionTweenDuration_, clothLocatorLocalRotationTweenDuration_,
         clothLocatorLocalPositionTweenType_, clothLocatorLocalRotationTweenType_, clothRotationBias_,
         clothEnableBlendTime_, clothEnable_, realClothEnable_, clothIsExecuteAllLocatorReset_,
         endBoneRotationBiasEnables_, endBoneRotationBiases_, endBoneBlendRateBlendTimes_, endBoneBlendTimeEasingTypes_)
};
struct SkirtCollisionEvent {
  int collisionTargetId = 0, collisionExecuteType = 0;
  std::string collisonPartsName;
  float collisionRadius = 0, collisionDuration = 0;
  vec3 collisionPosition{0};
  FIELDS(SkirtCollisionEvent, collisionTargetId, collisionExecuteType, collisonPartsName, collisionRadius,
         collisionDuration, collisionPosition)
};
struct ChainBoneEvent {
  enum Change {
    None,
    SetBlendRatio,
    SetLocatorPosition,
    SetLocatorRotation,
    SetRotationAndPosition,
    SetGravityVector,
    SetGravityVectorIntensity,
    SetIsUseGravityVector,
    ResetGravityVector,
    ResetGravityIntensity,
    ChangeStiffness,
    ResetStiffness,
    ChangeDragForce,
    ResetDragForce
  };
  int chainBoneTargetCharacterId = 0, chainBoneAttachType = None;
  std::string chainBoneTargetName;
  vec3 chainBoneLocationPosition{0};
  vec4 chainBoneLocationRotation{0, 0, 0, 1};
  vec3 chainBoneLocationEulerRotation{0};  // in place of the rotation, unless it is 0
  float chainBoneBlendRatio = 0, chainBoneBlendRatioDuration = 0;
  vec3 chainBoneGravityVector{0, -1, 0};
  float chainBoneGravityVectorDuration = 0;
  float chainBoneGravityVectorIntensity = 0, chainBoneGravityVectorIntensityDuration = 0;
  float chainBoneReinitializeGravityVectorDuration = 0, chainBoneReiniitalizeGravityIntensityDuration = 0;
  float chainBoneStiffnessForce = 0, chainBoneStiffnessDuration = 0;
  float chainBoneDragForce = 0, chainBoneDragForceDuration = 0;
  int chainBoneBlendRatioEaseType = 0, chainBoneGravityVectorEaseType = 0, chainBoneGravityVectorIntensityEaseType = 0,
      chainBoneReinitializeGravityVectorEaseType = 0, chainBoneReinitializeGravityIntensityEaseType = 0,
      chainBoneStiffnessEaseType = 0, chainBoneDragForceEaseType = 0;
  bool isUseGravittyVector = false;
  FIELDS(ChainBoneEvent, chainBoneTargetCharacterId, chainBoneAttachType, chainBoneTargetName,
         chainBoneLocationPosition, chainBoneLocationRotation, chainBoneLocationEulerRotation, chainBoneBlendRatio,
         chainBoneBlendRatioDuration, chainBoneGravityVector, chainBoneGravityVectorDuration,
         chainBoneGravityVectorIntensity, chainBoneGravityVectorIntensityDuration,
         chainBoneReinitializeGravityVectorDuration, chainBoneReiniitalizeGravityIntensityDuration,
         chainBoneStiffnessForce, chainBoneStiffnessDuration, chainBoneDragForce, chainBoneDragForceDuration,
         chainBoneBlendRatioEaseType, chainBoneGravityVectorEaseType, chainBoneGravityVectorIntensityEaseType,
         chainBoneReinitializeGravityVectorEaseType, chainBoneReinitializeGravityIntensityEaseType,
         chainBoneStiffnessEaseType, chainBoneDragForceEaseType, isUseGravittyVector)
};

// ---- skirts

void ChangeSkirt(const StageEvent& event, const SkirtEvent& skirt, ClothBones& cloth) {
  enum { Locators, Positions, Rotations, Bias, FadeCloth, EndBias, SetCloth };
  const auto has = [](const std::vector<uint8_t>& flags, size_t i) { return i < flags.size() && flags[i]; };
  const auto affects = [&](size_t i) { return has(skirt.affectEnables_, i); };
  if (skirt.clothIsExecuteAllLocatorReset_) cloth.ReInitializeLocatorPositionRotation();
  for (size_t i = 0; i < event.enable.size(); ++i) {
    if (affects(Positions) && has(skirt.bonePositionEnables_, i) && i < skirt.boneLocalPositions_.size())
      cloth.ChangeLegLocatorLocalPosition(i, skirt.boneLocalPositions_[i],
                                          skirt.clothLocatorLocalPositionTweenDuration_,
                                          skirt.clothLocatorLocalPositionTweenType_);
    if (affects(Rotations) && has(skirt.boneRotationEnables_, i) && i < skirt.boneLocalRotations_.size())
      cloth.ChangeLegLocatorLocalRotation(i, skirt.boneLocalRotations_[i],
                                          skirt.clothLocatorLocalRotationTweenDuration_,
                                          skirt.clothLocatorLocalRotationTweenType_);
    const bool isTimed =
        event.Enables(i) && i < skirt.boneBlendRateBlendTimes_.size() && i < skirt.boneBlendTimeEasingTypes_.size();
    const float time = isTimed ? skirt.boneBlendRateBlendTimes_[i] : 0;
    const int ease = isTimed ? skirt.boneBlendTimeEasingTypes_[i] : 0;
    if (affects(Locators) && isTimed && i < skirt.boneBlendRate.size())
      cloth.SetLocatorEffectRatio(i, skirt.boneBlendRate[i], time, ease);
    if (affects(Bias) && isTimed) cloth.TweenRotationBias(skirt.clothRotationBias_, time, ease);
    if (affects(EndBias) && has(skirt.endBoneRotationBiasEnables_, i) && i < skirt.endBoneRotationBiases_.size() &&
        i < skirt.endBoneBlendRateBlendTimes_.size() && i < skirt.endBoneBlendTimeEasingTypes_.size())
      cloth.TweenEndBoneRotationBias(i, skirt.endBoneRotationBiases_[i], skirt.endBoneBlendRateBlendTimes_[i],
                                     skirt.endBoneBlendTimeEasingTypes_[i]);
  }
  if (affects(FadeCloth)) cloth.SetClothFadeEnable(skirt.clothEnable_, skirt.clothEnableBlendTime_);
  if (affects(SetCloth)) cloth.SetClothEnable(skirt.realClothEnable_);
}

void ChangeCollider(const SkirtCollisionEvent& event, const ChainBoneManager& bones) {
  enum { Radius = 1, Center, Reset };
  for (const Ref<CapsuleCollider>& capsule : bones.Capsules()) {
    if (!capsule) continue;
    const bool isMeant = capsule->Object()->name == event.collisonPartsName;
    if (event.collisionExecuteType == Reset) capsule->Reset();
    if (isMeant && event.collisionExecuteType == Radius)
      capsule->ChangeRadius(event.collisionRadius, event.collisionDuration);
    if (isMeant && event.collisionExecuteType == Center)
      capsule->ChangeOffset(event.collisionPosition, event.collisionDuration);
  }
}

// ---- single bones

void ChangeBone(const ChainBoneEvent& event, ChainBone& bone) {
  const Ref<GameObject> locator = bone.GetLocators().empty() ? nullptr : bone.GetLocators()[0];
  const auto place = [&] {
    if (locator) locator->localPosition = event.chainBoneLocationPosition;
  };
  const auto turn = [&] {
    if (!locator) return;
    if (event.chainBoneLocationEulerRotation != vec3(0)) locator->SetLocalAngles(event.chainBoneLocationEulerRotation);
    else locator->SetLocalRotation(ToRotation(event.chainBoneLocationRotation));
  };
  switch (event.chainBoneAttachType) {
    case ChainBoneEvent::SetBlendRatio:
      return bone.ChangeLocatorEffectRatio(event.chainBoneBlendRatio, event.chainBoneBlendRatioDuration,
                                           event.chainBoneBlendRatioEaseType);
    case ChainBoneEvent::SetLocatorPosition: return place();
    case ChainBoneEvent::SetLocatorRotation: return turn();
    case ChainBoneEvent::SetRotationAndPosition: return place(), turn();
    case ChainBoneEvent::SetGravityVector:
      return bone.ChangeGravityVector(event.chainBoneGravityVector, event.chainBoneGravityVectorDuration,
                                      event.chainBoneGravityVectorEaseType);
    case ChainBoneEvent::SetGravityVectorIntensity:
      return bone.ChangeGravityForce(event.chainBoneGravityVectorIntensity,
                                     event.chainBoneGravityVectorIntensityDuration,
                                     event.chainBoneGravityVectorIntensityEaseType);
    case ChainBoneEvent::SetIsUseGravityVector: bone.IsUseGravity_ = event.isUseGravittyVector; return;
    case ChainBoneEvent::ResetGravityVector:
      return bone.ReInitializeGravityVector(event.chainBoneReinitializeGravityVectorDuration,
                                            event.chainBoneReinitializeGravityVectorEaseType);
    case ChainBoneEvent::ResetGravityIntensity:
      return bone.ReInitializeGravityForce(event.chainBoneReiniitalizeGravityIntensityDuration,
                                           event.chainBoneReinitializeGravityIntensityEaseType);
    case ChainBoneEvent::ChangeStiffness:
      return bone.ChangeStiffnessForce(event.chainBoneStiffnessForce, event.chainBoneStiffnessDuration,
                                       event.chainBoneStiffnessEaseType);
    case ChainBoneEvent::ResetStiffness: return bone.ResetStiffnessForce();
    case ChainBoneEvent::ChangeDragForce:
      return bone.ChangeDragForce(event.chainBoneDragForce, event.chainBoneDragForceDuration,
                                  event.chainBoneDragForceEaseType);
    case ChainBoneEvent::ResetDragForce: return bone.ResetDragForce();
  }
}
}  // namespace

int TargetOfSwing(const StageEvent& event) {
  switch (event.EventType) {
    case EventType::SkirtCloth: return event.As<SkirtEvent>().clothTargetId;
    case EventType::SkirtCollision: return event.As<SkirtCollisionEvent>().collisionTargetId;
    case EventType::SpringChainBone: return event.As<ChainBoneEvent>().chainBoneTargetCharacterId;
    default: return 0;
  }
}

const engine::Table* MembersOfSwing(EventType kind) {
  switch (kind) {
    case EventType::SkirtCloth: return &engine::TableOf<SkirtEvent>();
    case EventType::SkirtCollision: return &engine::TableOf<SkirtCollisionEvent>();
    case EventType::SpringChainBone: return &engine::TableOf<ChainBoneEvent>();
    default: return nullptr;
  }
}

void PlaySwingEvent(const StageEvent& event, ChainBoneManager& bones) {
  if (event.EventType == EventType::SkirtCloth)
    for (const Ref<ClothBones>& cloth : bones.Cloths())
      if (cloth) ChangeSkirt(event, event.As<SkirtEvent>(), *cloth);
  if (event.EventType == EventType::SkirtCollision) ChangeCollider(event.As<SkirtCollisionEvent>(), bones);
  if (event.EventType != EventType::SpringChainBone) return;
  const auto change = event.As<ChainBoneEvent>();
  if (const Ref<ChainBone> bone = bones.GetChainBone(change.chainBoneTargetName)) ChangeBone(change, *bone);
}
}  // namespace Live
