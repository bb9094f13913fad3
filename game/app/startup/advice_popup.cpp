// Hints at the first visit of a screen. Each is shown once on a device:
//
//   {"OpenAdvicePopup": {"advicePopupType": "MusicSelect"}}
#include <algorithm>

#include "engine/canvas.h"
#include "engine/machine.h"
#include "game/app/flow/dialog.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/data/player/music_player_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
enum class AdvicePopupType {
  None,
  SpeedAdjustment,
  MusicSelect,
  Friendship,
  UnitSelect,
  CardReinforce,
  CardLimitBreak,
  AnyStory,
  Exchange,
  CardEdit,
};
NAMES(AdvicePopupType, None, SpeedAdjustment, MusicSelect, Friendship, UnitSelect, CardReinforce, CardLimitBreak,
      AnyStory, Exchange, CardEdit)

class AdvicePopup : public Component {
  FIELDS_OF(AdvicePopup, Component, text_, pictures_)

 public:
  AdvicePopupType Type = AdvicePopupType::None;
  std::string Advice() const { return TextOf(Format("WRD{0}", 80001247 + int(Type))); }
  void Show(AdvicePopupType type) {
    Type = type;
    text_->text = Advice();
    for (const Ref<GameObject>& picture : pictures_) picture->SetActive(picture->name == NameOf(type));
  }

 private:
  Ref<Text> text_;
  std::vector<Ref<GameObject>> pictures_;  // called like the types
};
REGISTER(AdvicePopup)

static bool HasPlayed() {
  return std::ranges::any_of(Player().MusicPlayerDataList(),
                             [](const auto& music) { return music->SaveData && music->SaveData->StageClearCount > 0; });
}

// `waitsForLive`: nothing stands between a new player and the first song.
STAYING_ACTION(OpenAdvicePopup, AdvicePopupType advicePopupType, bool waitsForLive) {
  if (waitsForLive && !HasPlayed()) return Finish();
  constexpr const char* shown = "AdvicePopup";
  auto& flags = LocalDataManager::Instance()->FlagSaveManager();
  if (advicePopupType == AdvicePopupType::None || flags.IsFlag(shown, {int(advicePopupType)})) return Finish();
  if (WakeUpManager::Instance()->IsVisit()) return Finish();  // a developer who opens a scene by itself knows it
  const Ref<Dialog> dialog = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>("screens/advice");
  if (!dialog) return Finish();
  flags.FlagOn(shown, {int(advicePopupType)});
  dialog->Object()->Get<AdvicePopup>()->Show(advicePopupType);
  dialog->ClosedEvent.Add(this, [this] { Finish(); });
  dialog->Open();
}
// The number of its picture, and its text.
ACTION(GetAdvicePopupInfo, Ref<GameObject> advicePopup, int& advicePopupImageId, std::string& advicePopupWardId) {
  const Ref<AdvicePopup> popup = advicePopup ? advicePopup->Get<AdvicePopup>() : nullptr;
  if (!popup || popup->Type == AdvicePopupType::None) return;
  advicePopupImageId = int(popup->Type);
  advicePopupWardId = popup->Advice();
}
}  // namespace Live
