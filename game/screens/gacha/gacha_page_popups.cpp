#include "game/screens/gacha/gacha_page_popups.h"

#include "game/data/session/network_setting.h"

namespace Live {
REGISTER(GachaDetailPopup)
REGISTER(GachaRatePopup)

void GachaDetailPopup::OnAwake() {
  LIVE_PopupBase::OnAwake();
  for (const Ref<Toggle>& tab : {memory_, caution_})
    tab->Changed.Add(this, [this](bool isOn) {
      if (isOn && CurrentState() == PopupState::Active) Show();
    });
}
void GachaDetailPopup::Open(int gachaId) {
  selectedGachaId_ = gachaId;
  Open();
}
void GachaDetailPopup::Show() {
  webView_->OpenWebView(memory_->IsOn() ? NetworkSetting::GetGachaNewMemoryUrl(selectedGachaId_)
                                        : NetworkSetting::GetGachaNotesUrl());
}
Task GachaDetailPopup::OnOpenPopupComplete() {
  Show();
  return LIVE_PopupBase::OnOpenPopupComplete();
}

void GachaRatePopup::Open(int gachaId) {
  selectedGachaId_ = gachaId;
  Open();
}
Task GachaRatePopup::OnOpenPopupComplete() {
  webView_->OpenWebView(NetworkSetting::GetGachaProportionUrl(selectedGachaId_, "normal"));
  return LIVE_PopupBase::OnOpenPopupComplete();
}
}  // namespace Live
