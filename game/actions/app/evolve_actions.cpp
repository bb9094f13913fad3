// Actions for the first evolution: the card of the leader, what it becomes, and what that takes.
#include "engine/machine.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/strengthening.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
static const Api::PlayerCard* MemberCard(int index) {
  const std::vector<int> cards = PlayerDataUtility::GetAllMainCardNo();
  return index >= 0 && index < int(cards.size()) ? PlayerDataUtility::FindPlayerCard(cards[size_t(index)]) : nullptr;
}
static const MasterCard* EvolvedCard(const MasterCard* card) {
  return card ? MasterCardUtility::FetchMasterCard(card->AfterEvolveId) : nullptr;
}

ACTION(LIVE_TutorialAction_GetTutorialEvolveCardInfoAction, int& EvolutionBeforeCardId, int& EvolutionAfterCardId,
       int& Rarity) {
  const Api::PlayerCard* const leader = MemberCard(0);
  const MasterCard* const after = leader ? EvolvedCard(MasterCardUtility::FetchMasterCard(leader->CardId)) : nullptr;
  if (!after) return;
  EvolutionBeforeCardId = leader->CardId;
  EvolutionAfterCardId = after->CardId;
  Rarity = after->CardRarity;
}
ACTION(LIVE_TutorialAction_SetTutorialEvolveBordAction, int& cardId, int& afterCardId, std::string& cardLevel,
       std::string& afterCardLevel, int& evolveItemId_1, int& evolveItemId_2, int& evolveItemId_3, int& evolveItemId_4,
       std::string& evolveItemIdCount_1, std::string& evolveItemIdCount_2, std::string& evolveItemIdCount_3,
       std::string& evolveItemIdCount_4) {
  const Api::PlayerCard* const leader = MemberCard(0);
  const MasterCard* const card = leader ? MasterCardUtility::FetchMasterCard(leader->CardId) : nullptr;
  if (!Assert(card, "not found card ")) return;
  cardId = card->CardId;
  cardLevel = std::to_string(leader->Level);
  afterCardId = card->AfterEvolveId;
  if (const MasterCard* const after = EvolvedCard(card))
    afterCardLevel = std::to_string(MasterCardBaseUtility::FindMaxLevel(after->CardRarity));
  const MasterEvolveTable* const needs =
      MasterEvolveTableUtility::FindMasterEvolveTable(card->CardRarity, card->Attribute);
  if (!needs) return;
  const auto take = [](int id, int count, int& itemId, std::string& itemCount) {
    itemId = id;
    itemCount = std::to_string(count);
  };
  take(needs->MaterialId1, needs->MaterialCount1, evolveItemId_1, evolveItemIdCount_1);
  take(needs->MaterialId2, needs->MaterialCount2, evolveItemId_2, evolveItemIdCount_2);
  take(needs->MaterialId3, needs->MaterialCount3, evolveItemId_3, evolveItemIdCount_3);
  take(needs->MaterialId4, needs->MaterialCount4, evolveItemId_4, evolveItemIdCount_4);
}
// The card of a member of the first team, and whether it can learn any more.
ACTION(LIVE_TutorialAction_SetTutorialEvolveSceneCharacterIconAction, int index, int& cardId, std::string& level,
       bool& isLevelMax) {
  const Api::PlayerCard* const own = MemberCard(index);
  const MasterCard* const card = own ? MasterCardUtility::FetchMasterCard(own->CardId) : nullptr;
  if (!card) return;
  cardId = own->CardId;
  level = std::to_string(own->Level);
  isLevelMax = own->Level >= MasterCardBaseUtility::FindMaxLevel(card->CardRarity);
}
// Darkens another part of the page, and brings what the player needs next in front of it.
ACTION(LIVE_TutorialAction_TutorialEvolveSceneModalAction, Ref<GameObject> modal_1, Ref<GameObject> modal_2,
       Ref<GameObject> arrow, Ref<GameObject> button, Ref<GameObject> evolveBoard) {
  modal_1->SetActive(false);
  modal_2->SetActive(true);
  for (const Ref<GameObject>& part : {arrow, button, evolveBoard})
    if (part) part->MoveToLast();
}
}  // namespace Live
