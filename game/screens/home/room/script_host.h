// Lets characters act by their scripts: a part of a script says what one of them does. The host passes it on to her,
// and plays the line that belongs to it while her lips move.
#pragma once

#include "engine/text.h"
#include "game/screens/home/room/home_camera.h"
#include "game/screens/home/room/home_character_script_action.h"
#include "game/sound/sound_source_cue.h"

namespace Live {
class ScriptHost : public Component {
  FIELDS_OF(ScriptHost, Component)

 public:
  static constexpr int bodyTouchLimit = 5;  // she has an answer for each touch until then, and one for all later ones
  bool IsTalk() const { return bool(talking_); }
  void Awake() override;

 protected:
  virtual Ref<CharacterUnit> Speaker() const = 0;  // the character who has the lines
  virtual void SetLine(const std::string& voiceName, const MessageId& /*words*/) { SetVoice(voiceName); }
  virtual void OnActionEnd(const Ref<CharacterUnit>& /*who*/) {}  // all steps of the action have begun
  // Of several hosts with one camera, the last one answers.
  void AnswerTouches(HomeCamera& camera, std::function<void(BodyTouch part, int characterKeyId)> answer);

  // Without an action of this number, she stays as she is.
  bool StartScript(const Ref<CharacterUnit>& who, int actionId);
  // The same for the speaker, who ignores touches until she has finished.
  void StartTalk(int actionId);
  Ref<SoundSourceCue> SetVoice(const std::string& voiceName);
  int PickHeadTouch(std::vector<int> more = {}) const;

 private:
  void SetAnimationTextAndVoice(int actionId);
  void SetStartStand(float delay);
  Ref<CharacterUnit> acting_;  // while the commands of her action arrive, which are for no other host
  Ref<GameObject> talking_;    // the body of the speaker until she has finished
  TaskHandle standing_, mute_;
};
}  // namespace Live
