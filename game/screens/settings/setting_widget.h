// Connects the widget on its object with one of the player's settings. A change is saved and takes effect at once.
//
//   "Lyrics": {"like": "widgets/switch", "SettingWidget": {"setting": "isMvLyric"}}
//
// A toggle switches a setting on and off, or chooses one of several values. A slider and a SelecterButtonBase<int> set
// a number.
#pragma once

#include "game/ui/digits.h"

namespace Live {
using namespace engine;

// The button for the default settings resets everything with this interface on the visible page.
struct IDefaultSetting {
  virtual ~IDefaultSetting() = default;
  virtual void Restore() = 0;
};

class SettingWidget : public Component, public IDefaultSetting {
  FIELDS_OF(SettingWidget, Component, setting, choice, reached, number, plus, minus)

 public:
  std::string setting;          // the name of a member of SettingData
  std::optional<int> choice;    // the value that a toggle chooses; without it the toggle switches the setting
  Ref<GameObject> reached;      // visible while the value is at least `choice`
  Ref<Ui::Digits> number;       // shows the value of a slider
  Ref<GameObject> plus, minus;  // the sign of the number

  void Start() override;
  void Restore() override;

 private:
  void Show();
  void Change(int value);
};
}  // namespace Live
