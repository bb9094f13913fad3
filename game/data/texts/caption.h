// Shows one of the game's texts on the Text of its object.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class Caption : public Component {
  FIELDS_OF(Caption, Component, id, values)

 public:
  std::string id;                   // of the message
  std::vector<std::string> values;  // take the places of {0}, {1} ...
  void Awake() override;
  void Show();  // after a change
};
}  // namespace Live
