#include "game/live/screens/dialogs/dialog_base.h"

#include "game/data/settings/local_data_manager.h"

namespace Live::InGame {
REGISTER(DialogBase)

void DialogBase::OnBackKey() {
  if (InGameCore::Instance()->IsPlaying() && !LocalDataManager::Settings().isEnableBackKeyLivePause) return;
  (cancelButton ? cancelButton : okButton)->Clicked();
}
}  // namespace Live::InGame
