// Answers, support, terms and names: buttons for the pages of the server that explain the game.
#include "engine/button.h"
#include "engine/text.h"
#include "game/app/startup/title/title_tools.h"
#include "game/data/config/game_const.h"
#include "game/data/session/network_setting.h"

namespace Live {
class HelpPage : public Component {
  FIELDS_OF(HelpPage, Component, questions_, contact_, terms_, privacy_, names_, help_, version_)

 public:
  void Awake() override {
    using namespace NetworkSetting;
    const auto lead = [this](const Ref<Button>& button, std::string (*address)()) {
      button->Clicked.Add(this, [address] { ReadPage(address())->CheckMessages(); });
    };
    lead(questions_, FAQUrl);
    lead(contact_, QuorvinSupportPageUrl);
    lead(terms_, RuleUrl);
    lead(privacy_, PrivacyUrl);
    lead(names_, CopyRightUrl);
    lead(help_, HelpUrl);
    version_->values = {std::string(GameConst::AppVersion)};
    version_->Say();
  }

 private:
  Ref<Button> questions_, contact_, terms_, privacy_, names_, help_;
  Ref<Text> version_;
};
REGISTER(HelpPage)
}  // namespace Live
