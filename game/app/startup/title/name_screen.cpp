// Where a new player chooses a name. The start goes on behind it.
#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/player.h"
#include "game/api/records/tutorial.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/master/queries/common.h"
#include "game/data/session/saved_player.h"
#include "game/sound/sound_system.h"

namespace Live {
class NameScreen : public Component {
  FIELDS_OF(NameScreen, Component, name_, count_, clear_, random_, decide_, staff_, reason_)

 public:
  void Awake() override {
    clear_->Clicked.Add(this, [this] { name_->text.clear(); });
    random_->Clicked.Add(this, [this] {
      rolling_.Stop();
      rolling_ = StartTask(Roll());
    });
    decide_->Clicked.Add(this, [this] {
      rolling_.Stop();
      StartTask(Decide(name_->text));
    });
  }
  void Start() override { name_->Edit(); }
  void Update() override {
    count_->text = Format("{0}／{1}", name_->view->Count(), name_->limit);
    decide_->isUsable = name_->text.find_first_not_of(' ') != std::string::npos;
  }

 private:
  // Names roll past, slower and slower.
  Task Roll() {
    for (const float seconds : {0.03f, 0.04f, 0.06f, 0.09f, 0.15f, 0.23f}) {
      name_->text = TutorialUtility::GetRandomName();
      co_await Seconds(seconds);
    }
    name_->text = TutorialUtility::GetRandomName();
  }
  Task Decide(std::string name) {
    bool isAccepted = false;
    reason_->SetActive(false);
    co_await ApiCallManager::Instance()->TutorialLiveStepName(
        name, [&](const Api::ResponseTutorialStepName& answer) { isAccepted = answer.Status == 1; });
    if (!isAccepted) {
      reason_->SetActive(true);
      Shake(staff_, {8, 0, 0}, 0.3f, 2);
      co_return;
    }
    SavedPlayer::SetPlayerName(name);
    SoundSystem::Manager()->StopBgm(0.5f);  // a film with music of its own comes next
    co_await Greet();
    WakeUpTransitionManager::GoOn();
  }
  // New players have a greeting in the language of the region.
  Task Greet() {
    if (SavedPlayer::Language() != GameConst::Language::Japanese) co_return;
    if (const auto* greeting = MasterCommonUtility::FetchMasterCommon(MasterCommonKeyType::player_information_ja))
      co_await ApiCallManager::Instance()->PlayerUpdateIntro(greeting->CommonValue);
  }

  Ref<InputField> name_;
  Ref<Text> count_;
  Ref<Button> clear_, random_, decide_;
  Ref<GameObject> staff_, reason_;  // why a name is refused
  TaskHandle rolling_;
};
REGISTER(NameScreen)
}  // namespace Live
