// One of the five with something to say. Her bubble grows with her words: to the side, or down where they wrap.
#pragma once

#include "engine/canvas.h"

namespace Live::InGame {
using namespace engine;

class Speaker : public Component {
  FIELDS_OF(Speaker, Component, figure_, speech_, words_, plate_, name_)

 public:
  void Say(int person, const std::string& words);

 private:
  Ref<Image> figure_;
  Ref<Plate> speech_;
  Ref<Text> words_;
  Ref<Plate> plate_;  // of her name, in her colour
  Ref<Text> name_;
};
}  // namespace Live::InGame
