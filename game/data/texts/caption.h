// Shows a message on the Text component of the same object.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class Caption : public Component {
  FIELDS_OF(Caption, Component, id, values)

 public:
  std::string id;                   // the message id
  std::vector<std::string> values;  // replace {0}, {1} ... in the message
  void Awake() override;
  void Show();  // must be called after a change
};
}  // namespace Live
