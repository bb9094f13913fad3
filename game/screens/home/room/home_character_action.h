// What the scripts say for the main idol of the home room, besides the lines of the voice table: their words are typed
// out in her balloon. In a room with a camera of its own it also answers touches, always with the same few actions.
#pragma once

#include "engine/button.h"
#include "game/screens/home/room/script_host.h"
#include "game/screens/home/speech_balloon.h"

namespace Live {
class HomeCharacterAction : public ScriptHost {
  FIELDS_OF(HomeCharacterAction, ScriptHost, speechBalloon, skipButton, camera)

 public:
  Ref<SpeechBalloon> speechBalloon;
  Ref<Button> skipButton;  // ends her answer to a touch
  Ref<HomeCamera> camera;

  void SetMessage(const std::string& message);  // "null" hides the balloon
  void SetVoice(const std::string& voiceName) { speechBalloon->StayFor(ScriptHost::SetVoice(voiceName)); }
  void SetFacial(int facialId);  // of the idol who was touched last
  void SetMotion(const std::string& motionName, int characterKeyId);
  void SetDefaultMotion(int characterKeyId, int index);
  void SetTalkSkipButton();
  void Awake() override;

 private:
  enum Action { Stands = 10, HeadTouch = 20, BodyTouched = 30, OtherTouch = 40, Sits = 50 };
  Ref<CharacterUnit> Speaker() const override;
  static Ref<CharacterUnit> Find(int characterKeyId);
  void OnHitAction(BodyTouch part, int characterKeyId);
  int touchCharacterKeyId_ = 0;
  bool isTalk_ = false;  // until the player ends it
};
}  // namespace Live
