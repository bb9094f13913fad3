#include "game/screens/gacha/gacha_result.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/cards/card_detail.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/gacha/gacha_report.h"
#include "game/screens/gacha/staging/gacha_animation_card.h"
#include "game/sound/sound_system.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(GachaResultCard)
REGISTER(GachaResultScreen)

using Api::GachaLotResult;

bool GachaUtility::IsExecutedAutoEffect(const GachaLotResult& result) {
  const GachaLotAutoEffect effect{result.AutoEffect};
  return effect > GachaLotAutoEffect::None && effect < GachaLotAutoEffect::Protect;
}

// ---- a tile

void GachaResultCard::Activate(const GachaLotResult& result) {
  inData_ = result;
  const bool isCard = ItemType(result.Type) == ItemType::Card;
  const auto [rarity, attribute] =
      GachaResourceUtility::GetRarityAndAttributeByItemType(ItemType(result.Type), result.Id);
  if (isCard) ImageUtility::LoadAsset(image_, ImageUtility::ImageType::card_sql, {result.Id});
  else ImageUtility::LoadAsset(image_, ImageUtility::ImageType::item_gs, {result.Type, result.Id});
  frame_->sprite = CardFrame(int(rarity));
  rarity_->Object()->SetActive(rarity != RarityType::NONE);
  rarity_->sprite = RarityBadge(int(rarity));
  attribute_->Object()->Parent()->SetActive(attribute != AttributeType::NONE);
  if (attribute != AttributeType::NONE) attribute_->sprite = AttributeSign(int(attribute));
  newIcon_->SetActive(result.NewFlag);

  const bool isUsed = GachaUtility::IsExecutedAutoEffect(result);
  constexpr const char* labels[] = {"", "WRD70070047", "Scout.Practised", "WRD70070046", ""};
  shade_->SetActive(isUsed);
  if (isUsed) label_->text = TextOf(labels[result.AutoEffect]);
  lock_->SetActive(result.AutoEffect == int(GachaLotAutoEffect::Protect));
  Object()->SetActive(true);
}
void GachaResultCard::Come(float after) {
  const Ref<Group> group = Object()->Get<Group>();
  const vec3 size = Object()->localScale;
  group->alpha = 0;
  Object()->localScale = size * 0.8f;
  Animate(group, group->alpha, 1, 0.16f).After(after);
  Animate(Object(), Object()->localScale, size, 0.28f, Ease::OutBack).After(after);
  StartTask([after]() -> Task {
    co_await Seconds(after);
    SoundSystem::Manager()->PlayCommonSe(9, 47, true);
  });
}

void GachaResultCard::Spread(const std::vector<Ref<GachaResultCard>>& cards, vec2 step) {
  constexpr int columns = 5;
  const int count = int(cards.size()), rows = (count + columns - 1) / columns;
  for (int i = 0; i < count; ++i) {
    const int row = i / columns, inRow = std::min(count - row * columns, columns);
    const vec2 place{float(i % columns) - float(inRow - 1) / 2, float(rows - 1) / 2 - float(row)};
    cards[size_t(i)]->Object()->localPosition = vec3(place * step, 0);
  }
}

// ---- the screen

void GachaResultScreen::Start() {
  report_->Clicked.Add(this, &GachaResultAutoEffectPopup::Show);
  const Ref<GachaDataHolder> last = GachaDataHolder::Instance();
  const bool canRepeat = last->lastGachaScheduleData && last->lastGachaPrepareProcessLogic;
  view_->Object()->SetActive(canRepeat);
  if (canRepeat) view_->ActivateView(*last->lastGachaScheduleData, last->lastGachaPrepareProcessLogic);
  view_->onLotEndEvent.Add(this, [this] { view_->UpdateView(); });
  const bool isForFriends = canRepeat && last->lastGachaScheduleData->GachaType == int(GachaType::Friend);
  purse_->SetActive(!isForFriends);
  points_->SetActive(isForFriends);
  Refresh();
}

void GachaResultScreen::Refresh() {
  constexpr float heights[] = {10, -2, 5, -7, 12};
  for (const Ref<GachaResultCard>& card : cachedCardList_) card->Object()->Destroy();
  cachedCardList_.clear();
  const auto& drawn = GachaDataHolder::Instance()->latestGachaResultData;
  const auto results = drawn ? drawn->LotResultList : std::vector<GachaLotResult>();
  for (const GachaLotResult& result : results) {
    const Ref<GachaResultCard> card = Copy(resultCardBase_, cards_);
    card->Activate(result);
    card->Object()->Get<Button>()->Clicked.Add(this, [=, this] { Open(*card->InData()); });
    cachedCardList_.push_back(card);
  }
  GachaResultCard::Spread(cachedCardList_, {236, 270});
  for (size_t i = 0; i < cachedCardList_.size(); ++i) {
    const Ref<GameObject> card = cachedCardList_[i]->Object();
    card->localPosition.y += heights[i % std::size(heights)];
    if (results.size() == 1) card->localScale = vec3(1.9f);
    cachedCardList_[i]->Come(0.3f + 0.08f * float(i));
  }
  const auto used = std::ranges::count_if(results, GachaUtility::IsExecutedAutoEffect);
  report_->Object()->SetActive(used > 0);
  reportText_->Say("WRD70070045", {std::to_string(used)});
}
void GachaResultScreen::OnActivated() {
  if (!report_->Object()->IsActive()) return;
  StartTask([]() -> Task {
    const Blocked behind(VX::ModalType::Popup);
    co_await Seconds(1);  // the cards come first
    GachaResultAutoEffectPopup::Show();
  });
}

void GachaResultScreen::Open(const GachaLotResult& result) {
  const auto& cards = PlayerDataUtility::GetPlayerCardList();
  const auto own = std::ranges::find(cards.rbegin(), cards.rend(), result.Id, &Api::PlayerCard::CardId);
  if (ItemType(result.Type) != ItemType::Card || own == cards.rend()) return;
  VX::VX_UI_PopupManager::CreateOncePopup<CardDetail>(VX::VX_PopupObject("popup/card"), this,
                                                      [card = CardPair(*own)](const Ref<CardDetail>& popup) {
                                                        if (!popup) return;
                                                        popup->Show(card);
                                                        popup->Open();
                                                      });
}

ACTION(LIVE_GachaResult_GetCellData, OwnerObject cell, ItemType& itemType, int& itemId, GachaLotAutoEffect& autoEffect,
       bool& isNew) {
  const auto card = cell.Get<GachaResultCard>();
  if (!card || !card->InData()) return;
  itemType = ItemType(card->InData()->Type);
  itemId = card->InData()->Id;
  autoEffect = GachaLotAutoEffect(card->InData()->AutoEffect);
  isNew = card->InData()->NewFlag;
}
}  // namespace Live
