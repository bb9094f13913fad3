// Five thick lines run over the screen from the left, and on when what they hide is done.
#pragma once

#include "engine/canvas.h"

namespace Ui {
using namespace engine;

class Wipe : public Component {
  FIELDS_OF(Wipe, Component, lines_)

 public:
  Task Cover();
  Task Uncover();

 private:
  std::vector<Ref<Stroke>> lines_;  // the uppermost first
};
}  // namespace Ui
