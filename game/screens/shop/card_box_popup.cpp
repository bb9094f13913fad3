// Sells room for more cards, for stones.
#include "engine/button.h"
#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/shop/shop.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/data/master/queries/common.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/ui/digits.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
class CardBoxPopup : public LIVE_PopupBase {
  FIELDS_OF(CardBoxPopup, LIVE_PopupBase, now_, then_, more_, question_, held_, expand_, cancel_)

 protected:
  void OnAwake() override {
    LIVE_PopupBase::OnAwake();
    using enum MasterCommonKeyType;
    const PlayerData& player = Player();
    const int cost = MasterCommonUtility::GetNumber(card_possession_expansion_cost);
    const int size = player.PlayerInfo.CardBoxSize, held = player.PlayerCoinInfo.TotalCoin;
    const int larger = size + MasterCommonUtility::GetNumber(card_possession_expansion_value);
    now_->value = size;
    then_->value = larger;
    question_->values = {std::to_string(cost)};
    held_->values = {Format("{0:N0}", held)};
    question_->Say();
    held_->Say();
    const bool hasAll = larger > MasterCommonUtility::GetNumber(card_possession_max);
    expand_->isUsable = !hasAll;
    for (const Ref<GameObject>& part : more_) part->SetActive(!hasAll);
    const Ref<Text> label = expand_->Object()->GetBelow<Text>(Search::All);
    if (hasAll) {
      question_->Say("WRD3116008E_TITLE");
      label->Say("WRD70050128");
    } else if (held < cost) label->Say("WRD70080001");
    cancel_->Clicked.Add(this, [this] { Close(); });
    expand_->Clicked.Add(this, [=, this] {
      if (held < cost) {
        Close();
        if (GameManager::Instance()->CurrentSceneName() != "StonesScene")
          GameManager::Instance()->ChangeScene("StonesScene");
        return;
      }
      expand_->isUsable = false;
      StartTask(ApiCallManager::Instance()->ShopExpandCardBox(
          size, cost,
          [this](const auto&) {
            const std::string done = TextOf("WRD80002038");
            GameSystem::Instance()->NotificationBar()->Notify({done});
            Close();
          },
          [this](const std::string&) { Close(); }));
    });
  }

 private:
  Ref<Ui::Digits> now_, then_;
  std::vector<Ref<GameObject>> more_;  // what tells of more room
  Ref<Text> question_, held_;
  Ref<Button> expand_, cancel_;
};
REGISTER(CardBoxPopup)

// Finishes when the popup has closed.
STAYING_ACTION(ExpandCardBox) {
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<CardBoxPopup>("dialogs/card-box");
  popup->ClosedEvent.Add(this, [this] { Finish(); });
  popup->Open();
}
}  // namespace Live
