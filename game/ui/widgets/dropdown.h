// A button that shows the chosen one of several texts, and opens a list of them. The document names the `option`, a
// button with a text that is copied for each of them, and a `curtain`, a button behind the list that closes it.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class VX_Dropdown : public Button {
  FIELDS_OF(VX_Dropdown, Button, options, caption, list, option, curtain)

 public:
  std::vector<std::string> options;
  Ref<Text> caption;
  Ref<GameObject> list;
  Ref<Button> option, curtain;
  Event<int> Changed;  // the player has chosen another one

  void AddOptions(const std::vector<std::string>& texts);  // the first one of all is chosen at once
  void ClearOptions();
  int Chosen() const { return chosen_; }  // -1 without options
  void Choose(int index);
  void Awake() override;

 private:
  void Open();
  int chosen_ = -1;
  std::vector<Ref<GameObject>> rows_;
};
}  // namespace VX
