// Carries out an action of a character's script. The commands of the action arrive all at once, each with the second
// in which it is due. StartCharacterActionAnimation then carries them out, her motions, expressions, blinks and looks
// each by themselves.
#pragma once

#include "game/stage/render_system.h"

namespace Live {
class HomeCharacterScriptAction : public Component {
  FIELDS_OF(HomeCharacterScriptAction, Component)

 public:
  int CharacterKeyId = 0, CharacterPosition = 0;  // positions count from 1

  void ResetCoroutine();  // forgets all steps; her present motion goes on
  void SetMotion(std::string motionName, float delay, float startTime, std::function<void()> completeAction = nullptr);
  void SetFacial(int facialId, float delay, bool isBlink);
  void SetAutoBlink(float delay, bool isEnable);
  void SetLookAt(float delay, int lookAtObj);         // beside the main place, she turns round to see the player
  void SetMotionStop(float stopTime, float restart);  // at once
  void TurnRound(bool isToPlayer, float seconds);     // or back to what she does at her place
  void StartCharacterActionAnimation();
  bool IsOver() const;  // whether all steps have been carried out

  // The component of a character, who gets one if she has none.
  static Ref<HomeCharacterScriptAction> Of(const Ref<CharacterUnit>& unit, int position);

 private:
  enum Kind { Motion, Facial, AutoBlink, LookAt, kindCount };
  struct Step {
    float delay;
    std::function<void(CharacterUnit&)> act;
  };
  Task Play(std::vector<Step> steps);
  std::optional<vec3> work_;  // her angles while she doesn't look at the player
  Tween turning_;
  std::vector<Step> steps_[kindCount];
  TaskHandle running_[kindCount];
};
}  // namespace Live
