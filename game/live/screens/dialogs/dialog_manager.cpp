#include "game/live/screens/dialogs/dialog_manager.h"

#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(DialogManager)

void DialogManager::OpenDialog(DialogType type) {
  constexpr std::string_view templates[] = {"pause",    "retire",         "life_out", "retire", "continue",
                                            "mv_pause", "tutorial_pause", "options",  "clear",  "not_playable"};
  const bool isFirst = !dialog_;
  CloseDialog();
  dialog_ = Copy(BuiltIn<DialogBase>(Format("live/dialogs/{0}", templates[size_t(type)])), Object());
  if (isFirst) dialog_->FadeIn();
  dialog_->Open(*InGameCore::Instance());

  if (type == DialogType::NotPlayable) SoundSystem::Manager()->PlayInGameCommonSe(SEConst::ErrorPop, false);

  const auto leadTo = [this](const Ref<Button>& button, std::function<void()> call) {
    button->Clicked.Add(this, std::move(call));
  };
  switch (type) {
    case DialogType::Pause:
    case DialogType::TutorialPause:
    case DialogType::MVPause:
      // A music video costs nothing, so nobody is asked twice.
      leadTo(dialog_->okButton, [=, this] {
        if (type == DialogType::MVPause) Retired();
        else OpenDialog(DialogType::PauseRetire);
      });
      leadTo(dialog_->optionsButton, [=, this] {
        OpenDialog(DialogType::Options);
        dialog_->okButton->Clicked.Add(this, [=, this] { OpenDialog(type); });
      });
      return leadTo(dialog_->cancelButton, [this] { resuming_ = StartTask(Resume()); });
    case DialogType::Options: return;  // it leads back to where it was opened
    case DialogType::GameOver:
      leadTo(dialog_->okButton, [this] { OpenDialog(DialogType::Continue); });
      return leadTo(dialog_->cancelButton, [this] { OpenDialog(DialogType::GameOverRetire); });
    case DialogType::Continue:
      leadTo(dialog_->okButton, [this] {
        CloseDialog();
        Continued();
      });
      return leadTo(dialog_->cancelButton, [this] { OpenDialog(DialogType::GameOver); });
    case DialogType::PauseRetire:
      leadTo(dialog_->okButton, [this] { GiveUp(); });
      return leadTo(dialog_->cancelButton, [this] { OpenDialog(DialogType::Pause); });
    case DialogType::GameOverRetire:
      leadTo(dialog_->okButton, [this] {
        SoundSystem::Manager()->PlayInGameCommonSe(SEConst::Decision, true);
        CloseDialog();
        Retired();
      });
      return leadTo(dialog_->cancelButton, [this] { OpenDialog(DialogType::GameOver); });
    case DialogType::Clear:
      leadTo(dialog_->okButton, [this] { Retried(); });
      return leadTo(dialog_->cancelButton, [this] { Retired(); });
    case DialogType::NotPlayable: return leadTo(dialog_->okButton, [this] { Retired(); });
  }
}

// The unit's first member says a word when the player gives up.
void DialogManager::GiveUp() {
  constexpr int retireVoice = 34;
  const int person = InGameCore::Instance()->parameter.characterUnitData.front().characterId;
  Retired();
  SoundSystem::Manager()->PlaySystemCharacterVoice(person, retireVoice, 0);
}

void DialogManager::CloseDialog() {
  resuming_.Stop();
  if (dialog_) dialog_->Object()->Destroy();
  dialog_ = nullptr;
}

Task DialogManager::Resume() {
  co_await dialog_->Close();
  dialog_ = nullptr;
  Resumed();
}

bool DialogManager::OnBackKey() {
  if (!dialog_) return false;
  if (!resuming_) (dialog_->cancelButton ? dialog_->cancelButton : dialog_->okButton)->Clicked();
  return true;
}

// A player who leaves the app while the pause dialog closes finds it open again.
void DialogManager::OnApplicationPause(bool isPaused) {
  if (isPaused && resuming_) OpenDialog(DialogType::Pause);
}
void DialogManager::OnApplicationFocus(bool isFocused) {
  if (!isFocused && resuming_) OpenDialog(DialogType::Pause);
}
}  // namespace Live::InGame
