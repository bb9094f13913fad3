#include "game/characters/character_manager.h"

#include "engine/camera.h"
#include "game/characters/ik/ik_controller.h"

namespace Live {
REGISTER(CharacterManager)

void CharacterManager::LateUpdate() {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->ikController) unit->ikController->AfterSolveForIKHandGoal();
}

Ref<CharacterUnit> CharacterManager::TakeFreeSlot(int characterId, int costumeId) {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->IsFree()) {
      unit->CharacterIndex = characterId;
      unit->CostumeId = costumeId;
      unit->FormationIndex = unit->GetUnitPositionIndex() - 1;
      return unit;
    }
  LogError("there is no place for character {0}", characterId);
  return nullptr;
}

void CharacterManager::SetupHomeCharacter(int characterId, int costumeId, const vec3& position, const vec3& angles,
                                          std::function<void()> callback) {
  if (const Ref<CharacterUnit> unit = TakeFreeSlot(characterId, costumeId))
    StartTask(AddCharacter(unit, position, angles, std::move(callback)));
  else if (callback) callback();
}
void CharacterManager::SetupHomeCharacter(int characterId, int costumeId, std::function<void()> callback) {
  SetupHomeCharacter(characterId, costumeId, vec3(0), vec3(0), [=, this] { SetupHomeMotion(characterId, callback); });
}
Task CharacterManager::AddCharacter(Ref<CharacterUnit> unit, vec3 position, vec3 angles,
                                    std::function<void()> callback) {
  const int before = unit->departures;
  co_await Until([this] { return IsStarted(); });
  if (unit && unit->departures == before) {
    unit->Object()->SetPosition(position);
    unit->Object()->SetLocalAngles(angles);
    co_await Assemble(unit);
  }
  if (unit && unit->departures == before) co_await DrawAhead(unit->Object());
  if (callback) callback();
}

void CharacterManager::SetupHomeMotion(std::function<void()> callback) {
  StartTask([=, this]() -> Task {
    co_await LearnHomeMotions(nullptr);
    if (callback) callback();
  });
}
void CharacterManager::SetupHomeMotion(int characterId, std::function<void()> callback) {
  StartTask([=, this]() -> Task {
    const Ref<CharacterUnit> unit = GetCharacterUnit(characterId);
    const int before = unit ? unit->departures : 0;
    co_await LearnHomeMotions(unit);
    const bool isThere = unit && unit->departures == before;  // else another one is coming
    if (isThere && unit->HasMotion(idleMotion)) unit->Play(idleMotion, 0, 1);
    if (callback) callback();
  });
}

// ---- another costume

void CharacterManager::ChangeCharacterCostume(int characterId, int costumeId, const vec3& position, const vec3& angles,
                                              std::function<void()> callback) {
  if (const Ref<CharacterUnit> before = GetCharacterUnit(characterId))
    StartTask(ChangeCostume(before, costumeId, position, angles, std::move(callback)));
  else SetupHomeCharacter(characterId, costumeId, position, angles, std::move(callback));
}

// The new figure is made out of sight and then takes the place of the old one.
Task CharacterManager::ChangeCostume(Ref<CharacterUnit> before, int costumeId, vec3 position, vec3 angles,
                                     std::function<void()> callback) {
  const Ref<CharacterUnit> after = TakeFreeSlot(before->CharacterIndex, costumeId);
  const int ofBefore = before->departures, ofAfter = after ? after->departures : 0;
  if (after) {
    co_await AddCharacter(after, position - vec3(10, 0, 0), angles, nullptr);
    co_await LearnHomeMotions(after);
  }
  const bool isThere = after && after->departures == ofAfter;  // otherwise somebody else may be in her slot
  if (isThere && after->body && before->departures == ofBefore) {
    const bool isKnown = after->HasMotion(before->CurrentMotion());
    after->Play(isKnown ? before->CurrentMotion() : idleMotion, before->GetMotionElapsedTime(), 1);
    after->Object()->SetPosition(position);
    before->Cleanup();
  } else if (isThere) {
    after->Cleanup();  // she keeps her costume
  }
  if (callback) callback();
}

void CharacterManager::CleanupHomeCharacter(int characterId) {
  if (const Ref<CharacterUnit> unit = GetCharacterUnit(characterId)) unit->Cleanup();
}

Ref<FacialController> CharacterManager::ChangeFacialViewerCharacter(int slot) {
  const Ref<CharacterUnit> shown = GetFormationCharacter(slot);
  if (!shown || shown->Object()->IsActive()) return nullptr;
  for (const Ref<GameObject>& other : Characters) other->SetActive(other == shown->Object());
  return shown->facialController;
}
}  // namespace Live
