#include "game/characters/live_characters.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "game/characters/character_files.h"
#include "game/characters/facial/eye_controller.h"
#include "game/characters/ik/ik_controller.h"
#include "game/characters/physics/chain_bone_manager.h"
#include "game/data/assets/asset_load_utility.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/session.h"
#include "game/live/data/event_type.h"

namespace Live {
using ResourcePath::GetMotionFilePath, ResourcePath::MotionType;

// By places.
static constexpr size_t kMemberAt[] = {3, 1, 0, 2, 4};  // the leader dances in the centre
static constexpr int kUsual[] = {4, 2, 1, 3, 5};        // the dancers if none were chosen

// ---- set-up

// The song's first key for her microphone tells which one she has.
static Microphone MicrophoneOf(const Complex& song, int slot, const MotionInfoFormation& formation) {
  Microphone hers{.standMicMotionName = formation.StandMicMotionNames[size_t(slot - 1)]};
  for (const StageEvent& event : song.song.events) {
    if (event.EventType != EventType::Mic) continue;
    const auto mic = event.As<MicEvent>();
    const bool isHeld = event.Enables(MicEvent::Held), stands = !isHeld && event.Enables(MicEvent::Stand);
    if (slot != (isHeld ? mic.micHoldFormationId : stands ? mic.standMicFormationId : 0)) continue;
    hers.micId = stands ? Microphone::StandMic : mic.micType ? Microphone::HeadSet : Microphone::HandMic;
    hers.holdMicHand = mic.micHandPartsId;
    hers.startMicActive = event.ElapsedTime == 0 && !event.endFlag;
    break;
  }
  return hers;
}

Task LiveCharacters::SetupDanceCharacter(std::shared_ptr<const Complex> song) {
  ResetPosition();
  co_await Until([this] { return IsStarted(); });
  const MotionInfoFormation formation = Tables().formations.GetMotionFormation(Format("{0:000}", song->danceId));
  const auto& members = Session<InGameLiveParameter>().characterUnitData;
  isExistAppealMotion = formation.IsExistAppealMotion;
  std::vector<Task> all;
  for (size_t place = 0; place < characterUnits.size(); ++place) {
    const int slot = formation.Formations[place];
    const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
    if (place == 2) centerCharacter = unit;
    if (!unit->IsFree()) continue;
    const bool isKnown = kMemberAt[place] < members.size();
    unit->Come(isKnown ? members[kMemberAt[place]].resourcesCharacterId : kUsual[place],
               isKnown ? members[kMemberAt[place]].costumeId : kUsual[place] * 100000 + 2, int(place));
    static_cast<Microphone&>(*unit) = MicrophoneOf(*song, slot, formation);
    all.push_back(Assemble(unit));
  }
  co_await AllOf(std::move(all));
}

Ref<CharacterUnit> LiveCharacters::GetMember(int index) const {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->body && unit->FormationIndex < 5 && int(kMemberAt[unit->FormationIndex]) == index) return unit;
  return nullptr;
}

Task LiveCharacters::Learn(std::function<std::vector<MotionFile>(const CharacterUnit&)> motions) {
  std::vector<Task> all;
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->body)
      all.push_back([](Ref<CharacterUnit> unit, std::vector<MotionFile> motions) -> Task {
        Answer<> isReady;
        unit->SetupMotion(std::move(motions), isReady);
        co_await Until([&] { return isReady.IsOver() || !unit->body; });
      }(unit, motions(*unit)));
  co_await AllOf(std::move(all));
}

static std::vector<MotionFile> MotionsOf(int motionId, int slot, bool hasAppeal) {
  std::vector<MotionFile> all{{GetMotionFilePath(MotionType::Dance), Format("dance{0:000}_{1}", motionId, slot)}};
  if (hasAppeal) all.push_back({GetMotionFilePath(MotionType::Appeal), Format("appeal{0:000}_{1}", motionId, slot)});
  for (int i = 1; i <= 6; ++i) all.push_back({GetMotionFilePath(MotionType::Miss), Format("miss_{0:00}", i)});
  return all;
}
Task LiveCharacters::SetupDanceMotion(int motionId) {
  co_await Learn([=, this](const CharacterUnit& unit) {
    const int slot = unit.GetUnitPositionIndex();
    return MotionsOf(motionId, slot, isExistAppealMotion[size_t(slot - 1)]);
  });
  std::vector<Task> all;
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->body) all.push_back(unit->LoadChainBoneParameters(motionId, unit->GetUnitPositionIndex()));
  co_await AllOf(std::move(all));
}

std::string LiveCharacters::FrontResultMotion(int number) {
  constexpr int files[] = {2, 3, 4, 6, 7, 8, 9};
  return Format("result_01main_{0:00}", files[Clamp(number, 1, int(std::size(files))) - 1]);
}
static std::vector<MotionFile> ResultMotions(bool isCentre) {
  const std::string folder = GetMotionFilePath(MotionType::Result);
  std::vector<MotionFile> all;
  if (isCentre)
    for (int number = 1; number <= 7; ++number) all.push_back({folder, LiveCharacters::FrontResultMotion(number)});
  else
    for (const int i : {2, 3, 4, 5})
      for (const int version : {1, 2}) all.push_back({folder, Format("result_{0:00}sub_{1:00}", i, version)});
  return all;
}
Task LiveCharacters::SetupResultMotion(int resultType) {
  constexpr int good = 1;
  if (resultType == good) {
    co_await Learn([this](const CharacterUnit& unit) { return ResultMotions(centerCharacter == &unit); });
  } else if (centerCharacter) {
    co_await LearnHomeMotions(centerCharacter);
  }
}

std::vector<std::string> LiveCharacters::MotionKeys(int motionId) {
  std::set<std::string> keys{"resource3d/motions/home/homemotion"};  // after a poor result
  const auto add = [&](const std::vector<MotionFile>& motions) {
    for (const auto& [folder, file] : motions)
      if (ResourceLoader::IsExist(folder + file)) keys.insert(folder + file);
  };
  for (int slot = 1; slot <= 5; ++slot) add(MotionsOf(motionId, slot, true));
  for (const bool isCentre : {false, true}) add(ResultMotions(isCentre));
  return {keys.begin(), keys.end()};
}
std::vector<std::string> LiveCharacters::Keys(const InGameLiveParameter& live) const {
  const int danceId = std::atoi(live.DanceResource.c_str());
  const MotionInfoFormation& formation = Tables().formations.GetMotionFormation(Format("{0:000}", danceId));
  std::vector<std::string> keys = MotionKeys(danceId);
  for (size_t place = 0; place < std::size(kMemberAt); ++place) {
    if (kMemberAt[place] >= live.characterUnitData.size()) continue;
    const auto& member = live.characterUnitData[kMemberAt[place]];
    std::ranges::move(CharacterFiles::Keys(Tables(), member.resourcesCharacterId, member.costumeId, danceId,
                                           int(live.MusicAttribute), formation.Formations[place]),
                      std::back_inserter(keys));
  }
  return keys;
}

void LiveCharacters::CleanupDanceCharacter() {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (!unit->IsFree()) unit->Cleanup();
}
void LiveCharacters::Cleanup2ndAccessory() {
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit->body) unit->Cleanup2ndAccessory();
}
void LiveCharacters::Rest() {
  constexpr int ahead = 1;
  for (const Ref<CharacterUnit>& unit : characterUnits) {
    if (!unit->body) continue;
    unit->ChainBoneManager_->ResetGravityLocatorParameter();
    unit->ikController->LetGo();
    unit->eyeController->StopBlink();  // keys tell when to blink
    unit->eyeController->SetEyeAnimation(ahead);
    unit->facialChanger->SetPresetFacial(unit->facialChanger->presetType, {.lip = true});
    unit->SetActiveForAccessory2nd(unit->startMicActive);
  }
}

// ---- the dance

// Calls this for each character who can be seen, with the number of her slot.
static void ForAll(const std::vector<Ref<CharacterUnit>>& units, auto call) {
  for (const Ref<CharacterUnit>& unit : units)
    if (unit->body && unit->Object()->IsActive()) call(*unit, unit->GetUnitPositionIndex());
}

// A microphone on a stand has its place in the dance. Elsewhere it would stand in the way.
static void ShowStand(const CharacterUnit& unit, bool isDancing) {
  if (unit.micId != CharacterUnit::StandMic || !unit.accessory2nd) return;
  for (const Ref<Renderer>& renderer : unit.accessory2nd->GetAllBelow<Renderer>(Search::All))
    renderer->isVisible = isDancing && unit.IsVisible();
}
// The dances lead everybody to her place. A dancer without a dance is put there.
static void StartDance(CharacterUnit& unit, std::string_view name, float offset, float speed, bool isResumeFromPause) {
  const int slot = unit.GetUnitPositionIndex();
  const std::string motion = Format("{0}_{1}", name, slot);
  unit.Object()->localPosition.x = unit.HasMotion(motion) ? 0 : 0.9f * float(3 - slot);
  unit.Play(motion, offset, speed, isResumeFromPause);
  ShowStand(unit, true);
}
void LiveCharacters::StartDanceMotion(std::string_view motionName, float offset, float speed, bool isResumeFromPause) {
  ForAll(characterUnits, [&](CharacterUnit& unit, int) {
    StartDance(unit, motionName, offset, speed, isResumeFromPause);
    if (!isResumeFromPause) unit.ChainBoneManager_->AllChainBoneFixDown(0.5f);
  });
}
void LiveCharacters::StartDanceMotion(int slot, std::string_view motionName, float offset) {
  if (const Ref<CharacterUnit> unit = GetFormationCharacter(slot)) StartDance(*unit, motionName, offset, 1, false);
}
void LiveCharacters::StartDanceMotionStateClip(std::string_view stateName, float offset) {
  ForAll(characterUnits,
         [&](CharacterUnit& unit, int slot) { unit.PlayStateClip(Format("{0}_{1}", stateName, slot), offset); });
}
void LiveCharacters::StartAppealMotion(int motionId, float offset, float speed) {
  ForAll(characterUnits, [&](CharacterUnit& unit, int slot) {
    if (!isExistAppealMotion[size_t(slot - 1)]) return;
    unit.Play(Format("appeal{0:000}_{1}", motionId, slot), offset, speed);
    ShowStand(unit, false);
  });
}
void LiveCharacters::StartMissMotion(int slot, int motionIndex, float speed) {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  if (!unit) return;
  unit->Play(Format("miss_{0:00}", motionIndex), 0, speed);
  ShowStand(*unit, false);
}
void LiveCharacters::StartGameOverMotion() {
  ForAll(characterUnits, [](CharacterUnit& unit, int slot) { unit.Play(Format("fail001_{0:000}", slot), 0, 1); });
}
void LiveCharacters::StartFeverTimeMotion(int slot) {
  if (const Ref<CharacterUnit> unit = GetFormationCharacter(slot)) unit->Play(Format("fever{0:000}", slot), 0, 1);
}
void LiveCharacters::PauseDanceMotion() {
  ForAll(characterUnits, [](CharacterUnit& unit, int) { unit.ForcePause(true); });
}
void LiveCharacters::PauseDanceMotion(int slot) {
  if (const Ref<CharacterUnit> unit = GetFormationCharacter(slot)) unit->ForcePause(true);
}

// ---- the result

void LiveCharacters::StartResultMotion(std::string_view frontMotion, std::string_view backMotion,
                                       Ref<CharacterUnit> front, const std::vector<Ref<CharacterUnit>>& back,
                                       float offset, float speed) {
  StartResultMotion(frontMotion, front, offset, speed);
  for (int number = 2; const Ref<CharacterUnit>& unit : back) unit->Play(Format(backMotion, number++), offset, speed);
}
void LiveCharacters::StartResultMotion(std::string_view motionName, Ref<CharacterUnit> front, float offset,
                                       float speed) {
  if (front) front->Play(motionName, offset, speed);
}
void LiveCharacters::ResultMotionCrossFade(std::string_view motionName, Ref<CharacterUnit> front, float transitionTime,
                                           float offset) {
  if (front) front->CrossFadeBodyAnimation(motionName, transitionTime, offset);
}
std::vector<Ref<CharacterUnit>> LiveCharacters::BackCharacters() const {
  std::vector<Ref<CharacterUnit>> back;
  for (const Ref<CharacterUnit>& unit : characterUnits)
    if (unit != centerCharacter && unit->body) back.push_back(unit);
  return back;
}

// ---- the present motions

bool LiveCharacters::IsPlay(int slot) const {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  return unit && unit->IsPlay();
}
float LiveCharacters::GetMotionElapsedTime(int slot) const {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  return unit ? unit->GetMotionElapsedTime() : 0;
}
float LiveCharacters::GetMotionLength(int slot) const {
  const Ref<CharacterUnit> unit = GetFormationCharacter(slot);
  return unit ? unit->GetCurrentAnimatorLength() : 0;
}
void LiveCharacters::PrintPlayTime(int slot) const {
  LogInfo("bdy:{0} len:{1}", GetMotionElapsedTime(slot), GetMotionLength(slot));
}
}  // namespace Live
