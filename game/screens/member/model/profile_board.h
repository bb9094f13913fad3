// The facts about an idol on her profile.
#pragma once

#include "engine/canvas.h"

namespace Live {
using namespace engine;

class ProfileBoard : public Component {
  FIELDS_OF(ProfileBoard, Component, name_, instrument_, letters_, introduction_, birthday_, constellation_, bloodType_,
            height_, measures_, voiceBy_, hearts_, gauges_)

 public:
  void UpdateView(int characterId);  // an unknown idol leaves it as it is

 private:
  Ref<Text> name_, instrument_;
  Ref<Image> letters_;
  Ref<Text> introduction_, birthday_, constellation_, bloodType_, height_, measures_, voiceBy_;
  Ref<Text> hearts_;
  std::vector<Ref<GameObject>> gauges_;  // two for each ability: its bar and the end of the bar
};
}  // namespace Live
