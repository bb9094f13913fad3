// The settings by subject and page, on a screen of their own or above another one.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"

namespace Live {
class SettingPages : public Component {
  FIELDS_OF(SettingPages, Component, menus_, pages_, restore_)

 public:
  // Both begin with 1. Unknown numbers are replaced by 1.
  void Show(int category, int page);
  int CurrentCategory() const;
  int CurrentPage() const;
  void Awake() override;

 private:
  std::vector<Ref<Toggle>> TabsOf(size_t category) const;  // none: it has a single page
  std::vector<Ref<Toggle>> menus_;
  std::vector<Ref<GameObject>> pages_;  // of each menu, with all its tabs
  Ref<GameObject> restore_;             // visible where something can be restored
};

class SettingPopup : public LIVE_PopupBase {
  FIELDS_OF(SettingPopup, LIVE_PopupBase, pages_)

 public:
  using LIVE_PopupBase::Open;
  void Open(int category, int page);
  const Ref<SettingPages>& Pages() const { return pages_; }

 private:
  Ref<SettingPages> pages_;
};
}  // namespace Live
