#include "game/screens/home/room/home_character_script_action.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

#include "engine/tween.h"
#include "engine/world.h"
#include "game/characters/facial/eye_controller.h"

namespace Live {
REGISTER(HomeCharacterScriptAction)

static constexpr float kFade = 0.7f;  // seconds from one motion to the next

Ref<HomeCharacterScriptAction> HomeCharacterScriptAction::Of(const Ref<CharacterUnit>& unit, int position) {
  if (const auto present = unit->Object()->Get<HomeCharacterScriptAction>()) return present;
  const auto made = unit->Object()->Add<HomeCharacterScriptAction>();
  made->CharacterKeyId = unit->CharacterIndex;
  made->CharacterPosition = position;
  return made;
}

void HomeCharacterScriptAction::ResetCoroutine() {
  for (std::vector<Step>& steps : steps_) steps.clear();
  for (TaskHandle& running : running_) running.Stop();
  Object()->Get<CharacterUnit>()->InitializePartLoopParameter();
}

void HomeCharacterScriptAction::SetMotion(std::string motionName, float delay, float startTime,
                                          std::function<void()> completeAction) {
  steps_[Motion].push_back(
      {delay, [=](CharacterUnit& unit) { unit.Play(motionName, startTime, kFade, completeAction); }});
}
void HomeCharacterScriptAction::SetFacial(int facialId, float delay, bool isBlink) {
  steps_[Facial].push_back({delay, [=](CharacterUnit& unit) {
                              if (isBlink) unit.eyeController->FacialSwitchTimeOfBlink(true);
                              unit.facialChanger->SetPresetFacial(facialId, {.lip = true});
                              if (!facialId) {  // the preset 0 leaves the eyelids as they are
                                const int calm = unit.facialChanger->GetEyePatternId(facialId);
                                unit.facialChanger->SetEyelids(calm, calm);
                              }
                              if (isBlink) unit.eyeController->FacialSwitchTimeOfBlink(false);
                            }});
}
void HomeCharacterScriptAction::SetAutoBlink(float delay, bool isEnable) {
  steps_[AutoBlink].push_back({delay, [=](CharacterUnit& unit) {
                                 if (isEnable) unit.eyeController->StartBlink();
                                 else unit.eyeController->StopBlink();
                               }});
}
void HomeCharacterScriptAction::SetLookAt(float delay, int lookAtObj) {
  steps_[LookAt].push_back({delay, [=, this](CharacterUnit& unit) {
                              unit.eyeController->SettingGazeObject(EyeController::GazeObjectName(lookAtObj));
                              if (CharacterPosition > 1) TurnRound(lookAtObj >= EyeController::Center, kFade);
                            }});
}
void HomeCharacterScriptAction::TurnRound(bool isToPlayer, float seconds) {
  const Ref<GameObject> player = World::Find("Home3DCamera");
  if (!player) return;
  if (!work_) work_ = Object()->LocalAngles();
  const vec3 way = player->Position() - Object()->Position();
  const vec3 angles = isToPlayer ? vec3(0, glm::degrees(std::atan2(way.x, way.z)), 0) : *work_;
  const quat from = Object()->LocalRotation(), to = FromAngles(angles);
  const auto turn = [=, this](float share) { Object()->SetLocalRotation(Slerp(from, to, share)); };
  turning_.Stop();
  // This ends with her steps: her place may soon be that of a dancer, who would face away from the audience.
  turning_ = Animate(this, 0, 1, seconds, turn, Ease::InOutSine);
}
void HomeCharacterScriptAction::SetMotionStop(float stopTime, float restart) {
  Object()->Get<CharacterUnit>()->SetPauseResumeTime(stopTime, restart);
}

void HomeCharacterScriptAction::StartCharacterActionAnimation() {
  for (int kind = 0; kind < kindCount; ++kind) {
    running_[kind].Stop();
    if (!steps_[kind].empty()) running_[kind] = StartTask(Play(steps_[kind]));
  }
}
Task HomeCharacterScriptAction::Play(std::vector<Step> steps) {
  const Ref<CharacterUnit> unit = Object()->Get<CharacterUnit>();
  const Ref<GameObject> keeper = unit->Keeper();
  float before = 0;
  for (const Step& step : steps) {
    co_await Seconds(std::max(0.0f, step.delay - before));
    before = step.delay;
    if (!unit->body || !keeper) co_return;  // another one may be coming in her place
    step.act(*unit);
  }
}
bool HomeCharacterScriptAction::IsOver() const {
  return std::ranges::all_of(running_, [](const TaskHandle& running) { return running.IsOver(); });
}
}  // namespace Live
