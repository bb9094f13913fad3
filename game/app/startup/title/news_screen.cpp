// The news of the server. They come up by themselves at the first login of a day, and lead on then.
#include "engine/canvas.h"
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/services/live_web_view.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"

namespace Live {
class NewsScreen : public Component {
  FIELDS_OF(NewsScreen, Component, tabs_, page_)

 public:
  void Start() override {
    using namespace NetworkSetting;
    constexpr std::string (*addresses[])() = {InformationAllUrl, InformationProblemUrl, InformationEventUrl};
    for (size_t i = 0; i < std::size(addresses); ++i)
      tabs_[i]->Changed.Add(this, [this, address = addresses[i]](bool isOn) {
        if (isOn) page_->OpenWebView(address());
      });
    page_->CheckMessages();

    // A banner can mean one of them.
    const Ref<DataManager> session = DataManager::Instance();
    const int type = std::exchange(session->FocusInformationType, 0);
    if (type >= 1 && type <= 3) tabs_[size_t(type) - 1]->SetOn(true);
    page_->OpenWebView(session->FocusInformation.empty() ? addresses[0]() : InformationFocusUrl());
    session->FocusInformation.clear();
  }

 private:
  std::vector<Ref<Toggle>> tabs_;  // everything, problems, events
  Ref<LIVEWebView> page_;
};
REGISTER(NewsScreen)

ACTION(LeaveNews) {
  if (std::exchange(WakeUpTransitionManager::isInfomationOpenScene, false)) return WakeUpTransitionManager::WakeUp();
  if (!GameManager::Instance()->BackScene()) GameManager::Instance()->ChangeScene("HomeScene");
}
}  // namespace Live
