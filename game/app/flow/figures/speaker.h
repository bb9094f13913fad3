// One of the five with a speech bubble. The bubble grows with the text, to the side or, for wrapped text, downwards.
#pragma once

#include "engine/assets.h"
#include "engine/image.h"
#include "engine/text.h"

namespace Live {
using namespace engine;

class Speaker : public Component {
  FIELDS_OF(Speaker, Component, figure_, speech_, words_, plate_, name_)

 public:
  void Say(int person, const std::string& words);  // without words the bubble is hidden

 private:
  BundleUse picture_, next_;  // of the figure: it fills megabytes, so it goes with her
  Ref<Image> figure_;         // none: she is shown by somebody else
  Ref<Plate> speech_;
  Ref<Text> words_;
  Ref<Plate> plate_;  // background of the name, in her color
  Ref<Text> name_;
};
}  // namespace Live
