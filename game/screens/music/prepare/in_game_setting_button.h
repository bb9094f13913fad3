// Shows with which quality lives or music videos are drawn, and opens the page of the settings that changes it.
#pragma once

#include "engine/text.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
class InGameSettingButton : public Component, public IUIRefresh {
  FIELDS_OF(InGameSettingButton, Component, settingMode_, modeText_)

 public:
  enum class InGameSettingMode { Live, Mv };
  InGameSettingMode SettingMode() const { return settingMode_; }
  void SetSettingMode(InGameSettingMode mode);
  void Refresh() override;
  void Awake() override;
  void OnEnable() override { Refresh(); }

 private:
  InGameSettingMode settingMode_ = InGameSettingMode::Live;
  Ref<Text> modeText_;
};
NAMES(InGameSettingButton::InGameSettingMode, Live, Mv)
}  // namespace Live
