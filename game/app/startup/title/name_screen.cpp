// Where a new player chooses a name. The start goes on behind it.
#include "engine/canvas.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/game_system.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"

namespace Live {
class NameScreen : public Component {
  FIELDS_OF(NameScreen, Component, name_, count_, clear_, random_, decide_)

 public:
  void Awake() override {
    clear_->Clicked.Add(this, [this] { name_->text.clear(); });
    random_->Clicked.Add(this, [this] { name_->text = TutorialUtility::GetRandomName(); });
    decide_->Clicked.Add(this, [this] { StartTask(Decide(name_->text)); });
  }
  void Update() override {
    count_->text = Format("{0}／{1}", name_->view->Count(), name_->limit);
    decide_->isUsable = name_->text.find_first_not_of(' ') != std::string::npos;
  }

 private:
  Task Decide(std::string name) {
    bool isAccepted = false;
    co_await ApiCallManager::Instance()->TutorialLiveStepName(
        name, [&](const Api::ResponseTutorialStepName& answer) { isAccepted = answer.Status == 1; });
    if (!isAccepted) {
      const auto text = [](const char* id) { return MessageManager::Instance()->GetRawMessage(id); };
      GameSystem::Instance()->OpenSystemPopup(CommonPopup::Size::Normal, CommonPopup::HeaderIcon::Caution,
                                              text("WRD3150004E_TITLE"), text("WRD3150004E"),
                                              {{text("WRD99990003"), CommonPopup::ButtonColor::Red}});
      co_return;
    }
    DataManager::Instance()->SetPlayerName(name);
    TutorialUtility::isFirstDonwloadStart = true;
    WakeUpTransitionManager::GoOn();
  }

  Ref<InputField> name_;
  Ref<Text> count_;
  Ref<Button> clear_, random_, decide_;
};
REGISTER(NameScreen)
}  // namespace Live
