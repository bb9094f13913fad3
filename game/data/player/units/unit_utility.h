// Lists of cards, filtered and sorted, and units that form themselves:
//
//   auto cards = UnitUtility::CreateCardPairListByPlayerCardList(PlayerDataUtility::GetPlayerCardList());
//   cards = UnitUtility::NarrowCardPairList(cards, {.Attribute = AttributeType::Cool});
//   cards = UnitUtility::SortCardPairList(cards, CardSortPriority::Level, true);
#pragma once

#include <span>

#include "game/api/records/data/cards.h"
#include "game/api/records/data/players.h"
#include "game/data/master/queries/cards.h"
#include "game/data/settings/out_game_setting_data.h"

namespace Live {
enum class MainCardSortPriority { NONE, SkillLevelPriority, IgnoreHealAndGuardSkill, IgnoreSameCharacter };
NAMES(MainCardSortPriority, NONE, SkillLevelPriority, IgnoreHealAndGuardSkill, IgnoreSameCharacter)
enum class CardProtectNarrowPriority { NONE, NonProtect, Protect };
NAMES(CardProtectNarrowPriority, NONE, NonProtect, Protect)
enum class CardSameNarrowPriority { NONE, NonSame, Same, NonSameContainEvolve, SameContainEvolve };
NAMES(CardSameNarrowPriority, NONE, NonSame, Same, NonSameContainEvolve, SameContainEvolve)

// A player's card with its row. Both are empty when there is no such row.
struct CardPair {
  const MasterCard* masterCard = nullptr;
  Api::PlayerCard playerCard;

  CardPair() = default;
  explicit CardPair(const Api::PlayerCard& player);
};

namespace UnitUtility {
// The places from left to right, as indexes of the unit's cards. On the stage they dance in the same order.
inline constexpr size_t places[] = {3, 1, 0, 2, 4};

inline constexpr RarityBitFlg allRarities{255};

struct NarrowCardParameter {
  AttributeType Attribute = AttributeType::NONE;  // none: all
  RarityBitFlg RarityFlgs = allRarities;          // only these
  CardEvolveNarrowPriority EvolveFlg{};
  CardProtectNarrowPriority ProtectFlg{};
  int CheckSameCardId = 0;  // with which SameFlg compares; 0: with none
  CardSameNarrowPriority SameFlg{};
  bool ContainStrengthenMax = false, ContainLimitBreakMax = false;  // also those that cannot grow any more

  bool Check(const CardPair& card) const;
};

bool ContainCardSameNarrowPriority(int baseCardId, const CardPair& card, CardSameNarrowPriority same);
bool ContainCardProtectNarrowPriority(const CardPair& card, CardProtectNarrowPriority wish);
bool ContainCardEvolveNarrowPriority(const CardPair& card, CardEvolveNarrowPriority wish);

std::vector<CardPair> CreateCardPairListByPlayerCardList(std::span<const Api::PlayerCard> cards);
std::vector<CardPair> NarrowCardPairList(const std::vector<CardPair>& cards, const NarrowCardParameter& parameter);
// Equal cards are sorted by idol, rarity and album, and then as they came; all of that turns around, too.
std::vector<CardPair> SortCardPairList(const std::vector<CardPair>& cards, CardSortPriority priority,
                                       bool descendingOrder);

// All of this for the player's cards, except those with these numbers.
std::vector<CardPair> FindCards(const NarrowCardParameter& parameter, const std::vector<int>& ignoreNoList,
                                CardSortPriority priority, bool descendingOrder);

// Whether only one of them can stand in a unit. An evolved card is the same card, except for the highest rarity.
bool IsSameCard(const MasterCard& card, const MasterCard& other);

// The first five that may stand together.
struct MainCards {
  std::vector<CardPair> cards;  // fewer, if there are no more
  bool isSuccess = true;        // false: the wish could not be granted for all of them
};
MainCards GetMainCardList(const std::vector<CardPair>& cards, MainCardSortPriority wish);

// The unit as it would be with the player's best cards. His own changes only when the server has agreed.
struct SortedUnit {
  Api::PlayerUnit unit;
  bool isSuccess = false;
};
SortedUnit SortUnitNo(int unitNo, AttributeType musicAttribute, CardParameterType parameter, MainCardSortPriority wish);

// The cards that support a unit best in a song of this attribute, the strongest first; 0 where there are no more.
std::vector<int> SortSubCardNoList(const std::vector<int>& mainCardNoList, AttributeType musicAttribute);
// All cards that count in a live of this attribute: the main ones, those that support them, and the guest's.
MasterCardUtility::CardParameters Strength(const std::vector<int>& main, const std::vector<int>& supporting,
                                           const std::optional<Api::PlayerGuestSummary>& guest,
                                           AttributeType musicAttribute);
}  // namespace UnitUtility
}  // namespace Live
