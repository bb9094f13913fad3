// What somebody on the home screen says. It goes by itself after a while. Its button asks for the voice once more.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/sound/sound_source_cue.h"

namespace Live {
using namespace engine;

class SpeechBalloon : public Component {
  FIELDS_OF(SpeechBalloon, Component, name_, plate_, words_, again_)

 public:
  Event<> Repeated;
  void Show(int characterKeyId, const MessageId& words);
  void Type(int characterKeyId, const std::string& words);  // one character after the other
  void StayFor(Ref<SoundSourceCue> voice);                  // until some seconds after it has ended
  void Hide();
  void Awake() override;

 private:
  void Appear(int characterKeyId);
  void Fade(float to, float seconds);
  Task TypeOut();
  Task Stay(Ref<SoundSourceCue> voice);
  Ref<Group> group_;
  Ref<Text> name_, words_;
  Ref<Plate> plate_;
  Ref<Button> again_;
  float width_ = 0;  // with a short line
  vec3 place_{0};
  TaskHandle shown_, typing_;
  Tween fading_;
};
}  // namespace Live
