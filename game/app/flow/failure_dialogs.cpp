#include "game/app/flow/failure_dialogs.h"

#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/resources/resource_host.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
void FailureDialogs::OnInitialize() {
  ResourceHost::tellError = [this](const std::string&, bool isStorageFull, std::function<void()> retry) {
    retries_.push_back(std::move(retry));
    isStorageFull_ |= isStorageFull;
    return true;
  };
  LocalDataManager::NotSaved.Add(this, [this] { isNotSaved_ = true; });
}
void FailureDialogs::OnFinalize() { ResourceHost::tellError = nullptr; }

// A dialog that goes with its scene before the player has answered comes again.
void FailureDialogs::Update() {
  if (dialog_) return;
  if (!retries_.empty()) {
    Open("dialogs/download", isStorageFull_);
    dialog_->Answered.Add(this, [this](bool) {
      dialog_->Close();
      isStorageFull_ = false;
      for (const auto& retry : std::exchange(retries_, {})) retry();
    });
  } else if (isNotSaved_) {
    Open("dialogs/unsaved", false);
    dialog_->Answered.Add(this, [this](bool) {
      dialog_->Close();
      isNotSaved_ = false;
    });
  }
}
void FailureDialogs::Open(const char* path, bool isStorageFull) {
  dialog_ = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>(path);
  if (isStorageFull)
    dialog_->Object()->GetBelow("Text")->Get<Text>()->text = MessageManager::Instance()->GetRawMessage("WRD99990017");
  dialog_->Open();
  SoundUtility::PlaySe(SEConst::ErrorPop);
}
}  // namespace Live
