// Answers, terms and names: buttons for the pages of the server that explain the game.
#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/dialog.h"
#include "game/data/config/game_const.h"
#include "game/data/services/live_web_view.h"
#include "game/data/session/network_setting.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
class HelpPage : public Component {
  FIELDS_OF(HelpPage, Component, questions_, help_, terms_, privacy_, names_, version_)

 public:
  void Awake() override {
    using namespace NetworkSetting;
    const auto lead = [this](const Ref<Button>& button, std::string (*address)()) {
      button->Clicked.Add(this, [address] { Open(address()); });
    };
    lead(questions_, FAQUrl);
    lead(help_, HelpUrl);
    lead(terms_, RuleUrl);
    lead(privacy_, PrivacyUrl);
    lead(names_, CopyRightUrl);
    version_->values = {std::string(GameConst::AppVersion)};
    version_->Say();
  }

 private:
  static void Open(const std::string& address) {
    const Ref<Dialog> dialog = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>("dialogs/web");
    dialog->Answered.Add(dialog, [dialog](bool) { dialog->Close(); });
    dialog->Open();
    const Ref<LIVEWebView> page = dialog->Object()->GetBelow<LIVEWebView>();
    page->CheckMessages();
    page->OpenWebView(address);
  }

  Ref<Button> questions_, help_, terms_, privacy_, names_;
  Ref<Text> version_;
};
REGISTER(HelpPage)
}  // namespace Live
