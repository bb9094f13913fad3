// Five thick lines that cover the screen from the left, and later run off to the right. Calm ones fade in and out.
#pragma once

#include "engine/stroke.h"

namespace Ui {
using namespace engine;

class Wipe : public Component {
  FIELDS_OF(Wipe, Component, lines_)

 public:
  Task Cover();
  Task Uncover();

 private:
  Task Fade(float from, float to);
  std::vector<Ref<Stroke>> lines_;  // from top to bottom
};
}  // namespace Ui
