#include "game/screens/cards/growth/materials.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(MaterialMark)
REGISTER(MaterialList)

namespace Materials {
static std::vector<int>& Chosen() { return CardDataHolder::Instance()->materialCardNoList; }

MessageId WhyItStays(const Api::PlayerCard& card) {
  if (card.ProtectFlag) return "WRD70050045";
  if (PlayerDataUtility::IsCardInUnit(card.CardNo)) return "WRD70050046";
  return {};
}
bool Flip(const CardPair& card, int most) {
  const int number = card.playerCard.CardNo;
  const bool isChosen = std::ranges::count(Chosen(), number);
  const bool canChange = isChosen || (int(Chosen().size()) < most && !WhyItStays(card.playerCard));
  if (canChange) CardDataHolder::Instance()->FlipCurrentSelectCardList(number);
  else if (card.playerCard.ProtectFlag) GameSystem::Instance()->NotificationBar()->Notify({TextOf("Cards.Locked")});
  SoundUtility::PlaySe(canChange && !isChosen ? SEConst::Pop : SEConst::Cancel);
  return canChange;
}
static bool HasGrown(const Api::PlayerCard& card) {
  return card.Level > 1 || card.SkillLevel > 1 || card.LimitBreak > 0 || card.EvolveFlag;
}
void Use(const char* aboutRareOnes, std::function<void()> agreed) {
  bool hasRareOnes = false, hasGrownOnes = false;
  for (const auto& [master, card] :
       UnitUtility::CreateCardPairListByPlayerCardList(ApiCallManager::GetPlayerCardList(Chosen()))) {
    hasRareOnes |= master->CardRarity > int(RarityType::NPlus);
    hasGrownOnes |= HasGrown(card);
  }
  const char* const question = hasRareOnes && aboutRareOnes ? aboutRareOnes : hasGrownOnes ? "Cards.Grown" : nullptr;
  if (!question) return agreed();
  CommonPopup::Create()->Ask(TextOf(question), std::move(agreed));
}
std::vector<CardPair> All() {
  const auto& current = CardDataHolder::Instance()->CurrentSelectCard();
  std::vector<CardPair> cards = UnitUtility::FindCards({.ContainStrengthenMax = true, .ContainLimitBreakMax = true}, {},
                                                       CardSortPriority::Rarity, false);
  std::erase_if(cards, [&](const CardPair& card) {
    return WhyItStays(card.playerCard) || (current && card.playerCard.CardNo == current->playerCard.CardNo);
  });
  return cards;
}
void TellOfNone(const char* why) {
  CommonPopup::Create()->Tell(CommonPopupDataConst::GetHeaderText(CommonPopupHeaderType::Confirmation), TextOf(why));
}
std::vector<int> NumbersOf(std::vector<CardPair> cards) {
  std::ranges::stable_partition(cards, [](const CardPair& card) { return !HasGrown(card.playerCard); });
  std::vector<int> numbers;
  for (const CardPair& card : cards) numbers.push_back(card.playerCard.CardNo);
  return numbers;
}
}  // namespace Materials

void MaterialMark::Show(const CardPair& card) {
  const std::vector<int>& chosen = CardDataHolder::Instance()->materialCardNoList;
  const auto found = std::ranges::find(chosen, card.playerCard.CardNo);
  chosen_->SetActive(found != chosen.end());
  number_->text = std::to_string(found - chosen.begin() + 1);
  const MessageId reason = Materials::WhyItStays(card.playerCard);
  veil_->SetActive(bool(reason));
  if (reason) reason_->Say(reason);
}

void MaterialList::Show(std::vector<CardPair> cards) {
  empty_->SetActive(cards.empty());
  Activate(std::move(cards));
}
void MaterialList::SetTheContents(AlbumCell& cell, int, const CardPair& card) {
  cell.Show(card);
  cell.Object()->Get<MaterialMark>()->Show(card);
}
}  // namespace Live
