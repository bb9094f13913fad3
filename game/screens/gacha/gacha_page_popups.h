// The server's pages about a scout: its new cards and the rules, and the chances.
#pragma once

#include "engine/button.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/services/live_web_view.h"

namespace Live {
class GachaDetailPopup : public LIVE_PopupBase {
  FIELDS_OF(GachaDetailPopup, LIVE_PopupBase, memory_, caution_, webView_)

 public:
  using LIVE_PopupBase::Open;
  void Open(int gachaId);

 protected:
  void OnAwake() override;
  Task OnOpenPopupComplete() override;  // the page loads when nothing moves any more

 private:
  void Show();
  Ref<Toggle> memory_, caution_;  // tabs
  Ref<LIVEWebView> webView_;
  int selectedGachaId_ = 0;
};

class GachaRatePopup : public LIVE_PopupBase {
  FIELDS_OF(GachaRatePopup, LIVE_PopupBase, webView_)

 public:
  using LIVE_PopupBase::Open;
  void Open(int gachaId);

 protected:
  Task OnOpenPopupComplete() override;

 private:
  Ref<LIVEWebView> webView_;
  int selectedGachaId_ = 0;
};
}  // namespace Live
