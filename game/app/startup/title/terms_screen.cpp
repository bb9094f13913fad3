#include "game/app/startup/title/terms_screen.h"

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/app/startup/title/title_tools.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/saved_player.h"
#include "game/ui/look.h"

namespace Live {
static constexpr const char* kAccepted = "Terms";
bool AreTermsAccepted() { return LocalDataManager::Instance()->FlagSaveManager().IsFlag(kAccepted, {1}); }

class TermsScreen : public Component {
  FIELDS_OF(TermsScreen, Component, taiwan_, japanese_, terms_, privacy_, readTerms_, readPrivacy_, agree_, punch_)

 public:
  void Awake() override {
    const bool isTaiwan = SavedPlayer::Language() == GameConst::Language::Taiwan;
    (isTaiwan ? taiwan_ : japanese_)->SetOn(true);
    taiwan_->Changed.Add(this,
                         [](bool isOn) { Speak(isOn ? GameConst::Language::Taiwan : GameConst::Language::Japanese); });
    readTerms_->Clicked.Add(this, [] { ReadPage(NetworkSetting::RuleUrl()); });
    readPrivacy_->Clicked.Add(this, [] { ReadPage(NetworkSetting::PrivacyUrl()); });
    agree_->Clicked.Add(this, [this] {
      const Ref<LocalDataManager> local = LocalDataManager::Instance();
      local->SaveWith([&] { local->FlagSaveManager().FlagOn(kAccepted, {1}); });  // else the next start asks again
      punch_->localScale = vec3(1.5f);
      Animate(punch_, punch_->localScale, vec3(1), 0.06f, Ease::Linear);
      punch_->Get<Image>()->color = Look::poppy;
      WakeUpTransitionManager::GoOn();
    });
  }
  void Update() override { agree_->isUsable = terms_->IsOn() && privacy_->IsOn(); }

 private:
  Ref<Toggle> taiwan_, japanese_, terms_, privacy_;
  Ref<Button> readTerms_, readPrivacy_, agree_;
  Ref<GameObject> punch_;  // the hole of a used ticket
};
REGISTER(TermsScreen)
}  // namespace Live
