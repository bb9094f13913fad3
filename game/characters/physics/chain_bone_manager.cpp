#include "game/characters/physics/chain_bone_manager.h"

#include <algorithm>

#include <glm/gtc/quaternion.hpp>

#include "engine/cached_places.h"
#include "engine/frame.h"

namespace Live {
REGISTER(ChainBoneManager)

// ---- set-up

void ChainBoneManager::SetUp(PartName name, const ChainBoneParameters& parameters) {
  Part& part = parts_[name];
  for (const Ref<ClothBones>& cloth : std::exchange(part.cloths, {}))
    if (cloth) {
      cloth->PutBack();
      cloth->Remove();
    }
  part.bones = CreateChainBones(roots, parameters);
  if (parameters.cloths)
    for (const ClothParameter& one : parameters.cloths->parameters_) {
      const Ref<ClothBones> cloth = (one.setRootType_ ? roots.head : roots.body)->Add<ClothBones>();
      if (cloth->SetUp(one)) part.cloths.push_back(cloth);
      else cloth->Remove();
    }
  Gather();
}
void ChainBoneManager::AutoSetUp() {
  parts_[Skirt].bones = FindSkirtBones(roots);
  Gather();
}
void ChainBoneManager::SetOtherChainBones(std::vector<ChainBones> lists) {
  otherChainBonesList_ = std::move(lists);
  Gather();
}

void ChainBoneManager::Gather() {
  moving_.clear();
  capsules_.clear();
  const auto addCapsules = [this](const std::vector<Ref<CapsuleCollider>>& all) {
    for (const Ref<CapsuleCollider>& capsule : all)
      if (std::ranges::find(capsules_, capsule) == capsules_.end()) capsules_.push_back(capsule);
  };
  const auto add = [&](const ChainBones& all) {
    for (const Ref<ChainBone>& bone : all) {
      if (!bone || !bone->IsMoving()) continue;
      moving_.push_back(bone);
      addCapsules(bone->capsule);
    }
  };
  cloths_.clear();
  for (const Part& part : parts_) {
    add(part.bones);
    for (const Ref<ClothBones>& cloth : part.cloths) {
      if (!cloth) continue;
      cloths_.push_back(cloth);
      addCapsules(cloth->Capsules());
    }
  }
  add(debugChainBones_);
  std::ranges::for_each(otherChainBonesList_, add);
  hasJumped_ = true;
}

Ref<ChainBone> ChainBoneManager::GetChainBone(std::string_view name) const {
  for (const Part& part : parts_)
    for (const Ref<ChainBone>& bone : part.bones)
      if (bone && bone->Object()->name == name) return bone;
  return nullptr;
}

// ---- resets

void ChainBoneManager::ResetRotation(float duration) {
  hasJumped_ = true;
  weightTween_.Stop();
  weight_ = 0;
  weightTween_ = Animate(this, weight_, 1, duration);
}

void ChainBoneManager::ResetGravityLocatorParameter() {
  for (const Ref<ChainBone>& bone : moving_)
    if (bone) bone->Reset();
  for (const Ref<ClothBones>& cloth : cloths_)
    if (cloth) cloth->ReInitialize();
  for (const Ref<CapsuleCollider>& capsule : capsules_)
    if (capsule) capsule->Reset();
}

void ChainBoneManager::AllChainBoneFixDown(float duration) {
  constexpr float back = 0.1f;
  ResetRotation(back);
  weightTween_.Stop();
  fixing_.Stop();
  fixing_ = StartTask([=, this]() -> Task {
    co_await Seconds(duration);
    weightTween_ = Animate(this, weight_, 1, back);
  });
}

// ---- a frame

void ChainBoneManager::Step(float share, float weight) {
  for (const Ref<CapsuleCollider>& capsule : capsules_)
    if (capsule) capsule->Move(share);
  bool hasCloth = false;
  for (const Ref<ChainBone>& bone : moving_) {
    bone->Step(share, weight);
    hasCloth |= bone->workType_ == ChainBone::WorkType::Chain;
  }
  if (!hasCloth) return;
  for (const Ref<ChainBone>& bone : moving_)
    if (bone->workType_ == ChainBone::WorkType::Chain) bone->MoveCloth();
  for (const Ref<ChainBone>& bone : moving_)
    if (bone->workType_ == ChainBone::WorkType::Chain) bone->Turn();
}

void ChainBoneManager::BlendLegs() {
  constexpr float seconds = 2.5f;
  const quat left(0.980608f, -0.1956335f, 0.01096188f, 0.003917885f);
  const quat right(0.9955608f, -0.04525749f, 0.05054673f, -0.0652351f);
  if (!leftUpLegTransform_ || !rightUpLegTransform_ || blendTime_ >= seconds) return;
  leftUpLegTransform_->SetLocalRotation(Slerp(quat(1, 0, 0, 0), left, blendTime_ / seconds));
  rightUpLegTransform_->SetLocalRotation(Slerp(quat(1, 0, 0, 0), right, blendTime_ / seconds));
  blendTime_ += Now.delta;
}

void ChainBoneManager::LateUpdate() {
  BlendLegs();
  if (!enableAll) return;
  std::erase_if(moving_, [](const Ref<ChainBone>& bone) { return !bone; });  // a microphone may be gone
  if (std::exchange(isExecuteUpdate, false)) {
    {
      const CachedPlaces cached;
      for (const Ref<CapsuleCollider>& capsule : capsules_)
        if (capsule) capsule->BeginFrame();
    }
    for (const Ref<ClothBones>& cloth : cloths_) {
      if (!cloth) continue;
      if (hasJumped_) cloth->Settle();
      cloth->Move(weight_);
    }
    {
      const CachedPlaces cached;
      for (const Ref<ChainBone>& bone : moving_) bone->BeginFrame();
    }
    if (std::exchange(hasJumped_, false)) {
      constexpr int steps = 12;
      for (const Ref<ChainBone>& bone : moving_) bone->Rest();
      for (int i = 0; i < steps; ++i) {
        Step(1, 1);
        for (const Ref<ChainBone>& bone : moving_) bone->Calm();
      }
    }
    due_ += 60.0f / float(Now.rate);
    const int steps = int(due_ + 0.001f);
    due_ -= float(steps);
    for (int i = 1; i <= steps; ++i) Step(float(i) / float(steps), weight_);
  }
  for (const Ref<ChainBone>& bone : moving_) bone->EndFrame();
}
}  // namespace Live
