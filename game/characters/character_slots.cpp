#include "game/characters/character_slots.h"

#include "game/characters/facial/eye_controller.h"
#include "game/characters/facial/eyelids.h"
#include "game/characters/ik/ik_controller.h"
#include "game/characters/physics/chain_bone_manager.h"

namespace Live {
void CharacterSlots::Awake() {
  for (const Ref<GameObject>& slot : Characters) {
    characterUnits.push_back(slot->Get<CharacterUnit>());
    characterUnits.back()->tables = tables_;
  }
}
void CharacterSlots::OnEnable() {
  if (!isStarted_)
    StartTask([this]() -> Task {
      co_await tables_->Load();
      isStarted_ = true;
    });
}

// Hair and skirts stand still while this component is disabled.
void CharacterSlots::Update() {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->ChainBoneManager_) unit->ChainBoneManager_->isExecuteUpdate = true;
}

Task CharacterSlots::Assemble(Ref<CharacterUnit> unit) {
  const auto isGone = [keeper = unit->Keeper()] { return !keeper; };
  co_await unit->LoadModel();
  if (isGone()) co_return;  // she has been sent away, and another one may load in her place
  if (!unit->body) co_return unit->Cleanup();
  const CharacterInformation& her = unit->tables->characters.GetCharacterInformation(unit->CharacterIndex);
  unit->SetScale(her.HeadScale, her.BodyScaleY);
  unit->SetupMotion(std::vector<Ref<Clip>>());
  Answer<> isReady;
  unit->SetupFacialMotion(isReady);
  co_await Until([&] { return isReady.IsOver() || isGone(); });
  if (isGone()) co_return;
  unit->CrossFadeFacialAnimation(unit->facialChanger->facialPresetLip, 0);
  unit->facialChanger->CrossFade = [=](std::string_view lip, float seconds) {
    unit->CrossFadeFacialAnimation(lip, seconds);
  };
}

Task CharacterSlots::LearnHomeMotions(Ref<CharacterUnit> unit) {
  if (!homeMotions_.GetMotionName(idleMotion)) {
    homeMotions_.CleanupController();
    Answer<> isReady;
    homeMotions_.SetupController(this, "resource3d/motions/home/", "homemotion", isReady);
    co_await isReady;
  }
  if (unit) unit->SetupMotion(homeMotions_.animationClips);
}

// ---- addresses

Ref<CharacterUnit> CharacterSlots::GetFormationCharacter(int slot) const {
  return slot >= 1 && size_t(slot) <= characterUnits.size() ? characterUnits[size_t(slot - 1)] : nullptr;
}
Ref<GameObject> CharacterSlots::GetCharacter(int slot) const {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  return unit ? unit->Object() : nullptr;
}
Ref<CharacterUnit> CharacterSlots::GetCharacterUnit(int characterId) const {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (!unit->IsFree() && unit->CharacterIndex == characterId) return unit;
  return nullptr;
}

std::vector<Ref<GameObject>> CharacterSlots::AllHips() const {
  std::vector<Ref<GameObject>> all(1);
  for (const Ref<CharacterUnit>& unit : characterUnits) all.push_back(unit->body ? unit->Bone("Hips") : unit->Object());
  return all;
}

// ---- positions

void CharacterSlots::ResetPosition() {
  for (const Ref<GameObject>& slot : Characters) slot->localPosition = vec3(0);
}
void CharacterSlots::SetAllPosition(const vec3& position, int exceptSlot) {
  for (const Ref<GameObject>& slot : Characters)
    if (slot != GetCharacter(exceptSlot)) slot->SetPosition(position);
}
void CharacterSlots::AllCharacterView() {
  for (const Ref<GameObject>& slot : Characters) slot->SetActive(true);
}
void CharacterSlots::BlowAwayCharacter(int slot) {
  if (const Ref<GameObject> character = GetCharacter(slot)) character->SetPosition({150, 0, 0});
}
void CharacterSlots::RevertPositionCharacter(int slot) {
  if (const Ref<GameObject> character = GetCharacter(slot)) character->SetPosition(vec3(0));
}

// ---- keys of timelines

void CharacterSlots::SetModelMode(bool isNear) {
  for (const Ref<CharacterUnit>& unit : characterUnits) unit->SetModelMode(isNear);
}
void CharacterSlots::SetModelsMode(const std::array<bool, 5>& areNear) {
  constexpr int slots[] = {3, 5, 1, 2, 4};
  if (!isLod) return;
  for (size_t i = 0; i < areNear.size(); ++i) GetFormationCharacter(slots[i])->SetModelMode(areNear[i]);
}

void CharacterSlots::SetLipSync(int slot, std::string_view lip, float seconds) {
  if (const Ref<CharacterUnit> unit = GetFormationCharacter(slot)) unit->CrossFadeFacialAnimation(lip, seconds);
}
void CharacterSlots::SetEyeTexture(int slot, int leftIndex, int rightIndex, int type) {
  constexpr int smiling = 1, wide = 2;
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  if (!unit || !unit->facialChanger) return;
  const auto eyelid = [type](int index) {
    const int step = Clamp(index, 0, Eyelids::kClosed);
    return step == 0 && type == wide ? Eyelids::kWideOpen : Eyelids::At(step, type == smiling);
  };
  unit->facialChanger->SetEyelids(eyelid(leftIndex), eyelid(rightIndex));
}
int CharacterSlots::GetCharacterMicId(int slot) const {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  return unit ? unit->micId : CharacterUnit::None;
}
void CharacterSlots::SetBipedSolverEnable(bool isEnable) {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->ikController) unit->ikController->disable = !isEnable;
}
float CharacterSlots::GetHeightDifference(std::span<const int> isCounted) const {
  constexpr float usual = 1.531f;
  float sum = 0;
  int count = 0;
  for (size_t i = 0; i < std::min(isCounted.size(), characterUnits.size()); ++i)
    if (isCounted[i] == 1) sum += characterUnits[i]->GetBodyScale(), ++count;
  return count ? usual * (sum / float(count) - 1) : 0;
}
}  // namespace Live
