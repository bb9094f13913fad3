// The game's texts by their ids, in Japanese or Traditional Chinese.
#pragma once

#include "engine/canvas.h"

namespace Ui {
using namespace engine;

namespace Words {
const std::string& Of(Id id);  // reads like its id when there is no such text
Id Language();                 // "ja" or "tw"
void Speak(Id language);
extern Event<> Changed;  // the language
}  // namespace Words

// Shows one of them on the Text of its object.
class Caption : public Component {
  FIELDS_OF(Caption, Component, id, values)

 public:
  Id id;
  std::vector<std::string> values;  // take the places of {0}, {1} ...
  void Awake() override;
  void Show();  // after a change
};
}  // namespace Ui
