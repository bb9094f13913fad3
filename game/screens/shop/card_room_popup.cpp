#include "game/screens/shop/card_room_popup.h"

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/master/queries/common.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
class CardRoomPopup : public LIVE_PopupBase {
  FIELDS_OF(CardRoomPopup, LIVE_PopupBase, title, text, price_, enlarge_, practice_, sell_)

 public:
  Ref<Text> title, text;

 protected:
  void OnAwake() override {
    LIVE_PopupBase::OnAwake();
    using enum MasterCommonKeyType;
    price_->Say("WRD70080034", {std::to_string(MasterCommonUtility::GetNumber(card_possession_expansion_value)),
                                std::to_string(MasterCommonUtility::GetNumber(card_possession_expansion_cost))});
    LeadTo(enlarge_, [] { VX::VX_UI_PopupManager::CreateOncePopup<LIVE_PopupBase>("dialogs/card-box")->Open(); });
    LeadTo(practice_, [] { GameManager::Instance()->ChangeScene("CardReinforceScene"); });
    LeadTo(sell_, [] { GameManager::Instance()->ChangeScene("CardSellScene"); });
  }

 private:
  void LeadTo(const Ref<Button>& button, std::function<void()> go) {
    button->Clicked.Add(this, [this, go = std::move(go)] {
      if (CurrentState() != PopupState::Active) return;  // the first answer counts
      Close();
      go();
    });
  }

  Ref<Text> price_;
  Ref<Button> enlarge_, practice_, sell_;
};
REGISTER(CardRoomPopup)

Task OfferCardRoom(std::string title, std::string text) {
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<CardRoomPopup>("dialogs/card-room");
  popup->title->text = title;
  popup->text->text = text;
  popup->Open();
  co_await Until([] { return !VX::VX_UI_PopupManager::IsAnyShown(); });
}
}  // namespace Live
