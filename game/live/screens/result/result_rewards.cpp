#include "game/live/screens/result/result_rewards.h"

#include <algorithm>

#include "engine/tween.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/player_guest_extension.h"
#include "game/data/texts/message_manager.h"
#include "game/live/screens/result/result_popups.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live::InGame {
REGISTER(ResultSlideViewCell)
REGISTER(ResultSlideView)
REGISTER(ResultRewards)

using enum ImageUtility::ImageType;

// ---- items

std::vector<ResultSlideViewData> ResultSlideViewData::PagesOf(const std::vector<Api::PlayerLiveRewardItem>& items) {
  std::vector<ResultSlideViewData> pages(1);
  for (const Api::PlayerLiveRewardItem& item : items) {
    if (pages.back().ItemList.size() == MaxItemCountInCell) pages.emplace_back();
    pages.back().ItemList.push_back(item);
  }
  return pages;
}

void ResultSlideViewCell::SetUpData(const ResultSlideViewData& data) {
  count_ = std::min(data.ItemList.size(), items_.size());
  for (size_t i = 0; i < items_.size(); ++i) {
    items_[i]->SetActive(i < count_);
    if (i >= count_) continue;
    const auto& [type, id, count] = data.ItemList[i];
    ImageUtility::LoadAsset(items_[i]->GetBelow<VX::VX_ImageCustom>(Search::All), item_m, {type, id});
    const Ref<GameObject> plate = items_[i]->GetBelow("Count");
    plate->SetActive(count > 1);
    plate->GetBelow<Text>(Search::All)->text = Format("×{0:N0}", count);
  }
}

void ResultSlideViewCell::InitAnimator() {
  for (const Ref<GameObject>& item : items_) item->SetActive(false);
}

Task ResultSlideViewCell::StartAnimator() {
  for (size_t i = 0; i < count_; ++i) {
    items_[i]->SetActive(true);
    items_[i]->localScale = vec3(0.4f);
    Animate(items_[i], items_[i]->localScale, vec3(1), 0.24f, Ease::OutBack);
    SoundUtility::PlaySe(9, 47);
    co_await Seconds(0.05f);
  }
}

void ResultSlideView::Awake() {
  PrevButton->Clicked.Add(this, [this] { SlidePrevious(); });
  NextButton->Clicked.Add(this, [this] { SlideAfter(); });
}
void ResultSlideView::SetUpContents(ResultSlideViewCell& page, const ResultSlideViewData& data) {
  page.SetUpData(data);
  if (hidesItems) page.InitAnimator();
}
void ResultSlideView::OnFocused(int) {
  PrevButton->Object()->Parent()->SetActive(IsSlideEnable(VX::SlideMove::Previous));
  NextButton->Object()->Parent()->SetActive(IsSlideEnable(VX::SlideMove::After));
}

// ---- the page

void ResultRewards::Awake() { friendButton_->Clicked.Add(this, &ResultRewards::OnClickGuestButton); }

void ResultRewards::Fill(const ResultData& data) {
  if (!Assert(data.answer.RewardData, "the live has no rewards")) return;
  const Api::PlayerLivePlayReward& reward = *data.answer.RewardData;
  const Api::PlayerInfo& now = Player().PlayerInfo;
  const size_t newCards = data.answer.PlayerCardList ? data.answer.PlayerCardList->size() : 0;
  const auto write = [](const Ref<Text>& text, int gained) {
    text->text = Format("+{0:N0}", gained);
    text->Object()->SetActive(gained > 0);
  };
  write(expGained_, reward.Exp);
  write(moneyGained_, reward.Money);
  write(friendPointsGained_, reward.FriendPoint);
  write(cardsGained_, int(newCards));
  moneys_[0] = data.playerBefore.Money;
  moneys_[1] = now.Money;
  points_[0] = data.playerBefore.FriendPoint;
  points_[1] = now.FriendPoint;
  ImageUtility::LoadAsset(friendPoints_->Object()->Parent()->GetBelow<VX::VX_ImageCustom>(Search::All), item_m,
                          {int(ItemType::FriendPoint), 1});
  cards_->text = Format("{0}／{1}", PlayerDataUtility::GetPlayerCardCount(), now.CardBoxSize);
  isCardWithoutRoom_ = std::ranges::count(reward.RewardItemList, int(ItemType::Card),
                                          &Api::PlayerLiveRewardItem::ItemType) > int(newCards);
  items_->hidesItems = true;
  items_->SetData(ResultSlideViewData::PagesOf(reward.RewardItemList));
  guest_->SetActive(data.answer.GuestData.has_value());
  if (data.answer.GuestData) FillGuest(*data.answer.GuestData);
}

void ResultRewards::OnEnable() {
  if (std::exchange(isCardWithoutRoom_, false))
    GameSystem::Instance()->NotificationBar()->Notify({TextOf("Result.CardsInPresents")});
  money_->SetValue(moneys_[0], 0);
  money_->SetValue(moneys_[1]);
  friendPoints_->SetValue(points_[0], 0);
  friendPoints_->SetValue(points_[1]);
}

// ---- the guest

void ResultRewards::FillGuest(const Api::PlayerGuest& guest) {
  guestData_ = guest;
  guestName_->text = guest.Name;
  guestLevel_->text = Format("Lv.{0}", guest.Level);
  ImageUtility::LoadAsset(guestTitle_, title, {guest.TitleId});
  const Api::PlayerCard* const card = PlayerGuestExtension::GetCenterCardData(guest);
  cardLevel_->Object()->Parent()->SetActive(card);
  if (card) {
    ImageUtility::LoadAsset(guestPicture_, card_sqm, {card->CardId});
    cardLevel_->value = card->Level;
  }
  const bool isFriend = guest.Status == int(FriendStatusType::IsFriend),
             isFavorite = guest.Status == int(FriendStatusType::IsFavorite);
  friendButton_->isUsable = !isFriend && !isFavorite;
  friendText_->Say(isFriend     ? MessageId("WRD80000121")
                   : isFavorite ? MessageId("WRD80000876")
                                : MessageId("WRD80000559"));
}

void ResultRewards::OnClickGuestButton() {
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<ResultGuestPopup>("live/result/guest");
  if (!popup || !guestData_) return;
  popup->CallbackFriendRequestAct = [this, me = Ref<ResultRewards>(this)](ExecResult result) {
    if (me) OnClickGuestOkButton(result);
  };
  popup->SetData(*guestData_);
  popup->Open();
}

void ResultRewards::OnClickGuestOkButton(ExecResult result) {
  const bool isSent = result == ExecResult::Success;
  const std::string refusal = PlayerGuestExtension::GetRefusalText(*guestData_, result);
  if (!isSent && refusal.empty()) return;  // the player may try again
  friendButton_->isUsable = false;
  if (isSent) {
    if (GameSystem::Exist())
      GameSystem::Instance()->NotificationBar()->Notify({Format(TextOf("WRD80001068"), guestData_->Name)});
  } else {
    CommonPopup::Create()->Open(TextOf("WRD80000559"), refusal, {{TextOf("WRD80001121")}});
  }
}
}  // namespace Live::InGame
