// The switch for less movement.
#include "engine/button.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/screens/settings/setting_widget.h"

namespace Live {
class CalmSwitch : public Component, public IDefaultSetting {
  FIELDS_OF(CalmSwitch, Component)

 public:
  void Start() override {
    toggle_ = Object()->Get<Toggle>();
    toggle_->SetOn(SettingUtility::IsCalm());
    toggle_->Changed.Add(this, SettingUtility::SetCalm);
  }
  void Restore() override { toggle_->SetOn(false); }

 private:
  Ref<Toggle> toggle_;
};
REGISTER(CalmSwitch)
}  // namespace Live
