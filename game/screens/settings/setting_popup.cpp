#include "game/screens/settings/setting_popup.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/machine.h"
#include "game/screens/settings/setting_widget.h"
#include "game/ui/core_logic.h"

namespace Live {
REGISTER(SettingPages)
REGISTER(SettingPopup)

static int ChosenOf(const std::vector<Ref<Toggle>>& toggles) {
  const auto chosen = std::ranges::find_if(toggles, [](const Ref<Toggle>& one) { return one->IsOn(); });
  return chosen == toggles.end() ? 1 : int(chosen - toggles.begin()) + 1;
}
static void Choose(const std::vector<Ref<Toggle>>& toggles, int number) {
  if (toggles.empty()) return;
  toggles[number < 1 || size_t(number) > toggles.size() ? 0 : size_t(number) - 1]->SetOn(true);
}

void SettingPages::Awake() {
  for (size_t i = 0; i < menus_.size(); ++i)
    menus_[i]->Changed.Add(this, [this, i](bool isOn) {
      if (isOn) restore_->SetActive(!pages_[i]->GetAllBelow<IDefaultSetting>(Search::All).empty());
    });
  constexpr size_t notices = 3;
  if (Device::CanNotify()) return;
  pages_[notices]->SetActive(false);
  menus_[notices]->Object()->SetActive(false);  // the next one takes its place
  menus_[notices + 1]->Object()->localPosition = menus_[notices]->Object()->localPosition;
}
std::vector<Ref<Toggle>> SettingPages::TabsOf(size_t category) const {
  const Ref<GameObject> tabs = pages_[category]->Child("Tabs");
  return tabs ? tabs->GetAllBelow<Toggle>() : std::vector<Ref<Toggle>>();
}
int SettingPages::CurrentCategory() const { return ChosenOf(menus_); }
int SettingPages::CurrentPage() const { return ChosenOf(TabsOf(size_t(CurrentCategory()) - 1)); }
void SettingPages::Show(int category, int page) {
  Choose(menus_, category);
  Choose(TabsOf(size_t(CurrentCategory()) - 1), page);
}

void SettingPopup::Open(int category, int page) {
  pages_->Show(category, page);
  Open();
}

ACTION(LIVE_SettingPopup_Open, Ref<GameObject> _settingPopup, std::optional<int> _category, std::optional<int> _page) {
  if (const auto popup = _settingPopup ? _settingPopup->Get<SettingPopup>() : nullptr)
    popup->Open(_category.value_or(1), _page.value_or(1));
}
// Has an effect only before the popup has opened.
ACTION(LIVE_SettingPopup_InitDefaultPagePreviousOpenBegin, OwnerObject _settingPopup, int _category, int _page) {
  const auto popup = _settingPopup.Get<SettingPopup>();
  if (popup && popup->CurrentState() != SettingPopup::PopupState::Active) popup->Pages()->Show(_category, _page);
}
ACTION(LIVE_SettingPopup_GetCurrentPageData, OwnerObject _settingPopup, int& _currentCategory, int& _currentPage) {
  const auto popup = _settingPopup.Get<SettingPopup>();
  if (!popup) return;
  _currentCategory = popup->Pages()->CurrentCategory();
  _currentPage = popup->Pages()->CurrentPage();
}
ACTION(LIVE_SettingPopup_UpdateViewFsm, OwnerObject _settingPopup, const std::string& _sendEventName) {
  if (const auto popup = _settingPopup.Get<SettingPopup>())
    for (const Ref<Machine>& machine : popup->Pages()->Object()->GetAllBelow<Machine>())
      VX::CoreLogic::BroadcastEventToTarget(machine, Id(_sendEventName));
}
ACTION(LIVE_SettingUtility_IsIOS8, bool& _isIOS8) { _isIOS8 = false; }
}  // namespace Live
