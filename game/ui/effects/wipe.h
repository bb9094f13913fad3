// Five thick lines that cover the screen from the left, and later run off to the right.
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
  std::vector<Ref<Stroke>> lines_;  // from top to bottom
};
}  // namespace Ui
