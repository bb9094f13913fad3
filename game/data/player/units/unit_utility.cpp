#include "game/data/player/units/unit_utility.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/skills.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
using namespace PlayerDataUtility;

CardPair::CardPair(const Api::PlayerCard& player) : masterCard(MasterCardUtility::FetchMasterCard(player.CardId)) {
  if (masterCard) playerCard = player;
}

std::vector<CardPair> UnitUtility::CreateCardPairListByPlayerCardList(std::span<const Api::PlayerCard> cards) {
  std::vector<CardPair> pairs;
  pairs.reserve(cards.size());
  for (const Api::PlayerCard& card : cards)
    if (const CardPair pair(card); pair.masterCard) pairs.push_back(pair);
  return pairs;
}

// ---- filters

bool UnitUtility::ContainCardSameNarrowPriority(int baseCardId, const CardPair& card, CardSameNarrowPriority same) {
  using enum CardSameNarrowPriority;
  if (same == NONE) return true;
  if (same == NonSame || same == Same) return (card.masterCard->CardId == baseCardId) == (same == Same);
  const MasterCard* other = MasterCardUtility::FetchMasterCard(baseCardId);
  return other && MasterCardUtility::SameCardContainEvolve(*other, *card.masterCard) == (same == SameContainEvolve);
}
bool UnitUtility::ContainCardProtectNarrowPriority(const CardPair& card, CardProtectNarrowPriority wish) {
  return wish == CardProtectNarrowPriority::NONE ||
         card.playerCard.ProtectFlag == (wish == CardProtectNarrowPriority::Protect);
}
bool UnitUtility::ContainCardEvolveNarrowPriority(const CardPair& card, CardEvolveNarrowPriority wish) {
  const bool isEvolved = card.playerCard.EvolveFlag == 1;
  switch (wish) {
    case CardEvolveNarrowPriority::NonEvolve: return !isEvolved;
    case CardEvolveNarrowPriority::Evolve: return isEvolved;
    case CardEvolveNarrowPriority::EnableEvolve: return !isEvolved && IsEnableEvolveCard(*card.masterCard);
    case CardEvolveNarrowPriority::DisableEvolve: return isEvolved || !IsEnableEvolveCard(*card.masterCard);
    case CardEvolveNarrowPriority::NonExistEvolveInDictionary:
      return !isEvolved && !IsCardCollect(card.masterCard->AfterEvolveId);
    default: return true;
  }
}

bool UnitUtility::NarrowCardParameter::Check(const CardPair& card) const {
  if (!card.masterCard) return false;
  const MasterCard& master = *card.masterCard;
  const Api::PlayerCard& player = card.playerCard;
  if (Attribute != AttributeType::NONE && int(Attribute) != master.Attribute) return false;
  const int rarity = int(GameEnumUtility::RarityTypeConvToBitflg(RarityType(master.CardRarity)));
  if ((int(RarityFlgs) & rarity) != rarity) return false;
  if (!ContainCardProtectNarrowPriority(card, ProtectFlg)) return false;
  const bool canLearn = ContainStrengthenMax || player.Level < MasterCardBaseUtility::FindMaxLevel(master.CardRarity) ||
                        player.SkillLevel < MasterCardBaseUtility::GetMaxSkillLevel(master.SkillId);
  const bool canBreak =
      ContainLimitBreakMax || player.LimitBreak < MasterCardBaseUtility::FindMaxLimitBreak(master.CardRarity);
  return canLearn && canBreak && (!CheckSameCardId || ContainCardSameNarrowPriority(CheckSameCardId, card, SameFlg)) &&
         ContainCardEvolveNarrowPriority(card, EvolveFlg);
}
std::vector<CardPair> UnitUtility::NarrowCardPairList(const std::vector<CardPair>& cards,
                                                      const NarrowCardParameter& parameter) {
  std::vector<CardPair> narrowed;
  std::ranges::copy_if(cards, std::back_inserter(narrowed),
                       [&](const CardPair& card) { return parameter.Check(card); });
  return narrowed;
}

// ---- sorting: the sort key of each card is computed only once

static CardParameters ParametersOf(const CardPair& card, bool isMain, AttributeType music) {
  return MasterCardUtility::CardParameter(card.masterCard, card.playerCard.Level, isMain, card.playerCard.LimitBreak,
                                          music);
}
static int KeyOf(const CardPair& card, int index, int character, CardSortPriority priority) {
  const auto parameter = [&](CardParameterType type) {
    return ParametersOf(card, true, AttributeType::NONE)[size_t(type)];
  };
  switch (priority) {
    case CardSortPriority::NONE: return parameter(CardParameterType::All);
    case CardSortPriority::Dance: return parameter(CardParameterType::Dance);
    case CardSortPriority::Vocal: return parameter(CardParameterType::Vocal);
    case CardSortPriority::Mental: return parameter(CardParameterType::Mental);
    case CardSortPriority::Physical: return parameter(CardParameterType::Physical);
    case CardSortPriority::Visual: return parameter(CardParameterType::Visual);
    case CardSortPriority::Life: return parameter(CardParameterType::Life);
    case CardSortPriority::Get: return index;
    case CardSortPriority::Rarity: return card.masterCard->CardRarity;
    case CardSortPriority::Level: return card.playerCard.Level;
    case CardSortPriority::Character: break;
  }
  return character;
}
std::vector<CardPair> UnitUtility::SortCardPairList(const std::vector<CardPair>& cards, CardSortPriority priority,
                                                    bool descendingOrder) {
  std::vector<std::array<int, 5>> keys;  // the last one is the place in the list
  keys.reserve(cards.size());
  for (const CardPair& card : cards) {
    const int index = int(keys.size());
    const auto* idol = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(card.masterCard->CharacterId);
    const int character = idol ? idol->CharacterKeyId : 0;
    keys.push_back({KeyOf(card, index, character, priority), character, card.masterCard->CardRarity,
                    card.masterCard->AlbumSortNo, index});
  }
  if (descendingOrder) std::ranges::sort(keys, std::greater());
  else std::ranges::sort(keys);
  std::vector<CardPair> sorted;
  sorted.reserve(cards.size());
  for (const auto& key : keys) sorted.push_back(cards[size_t(key.back())]);
  return sorted;
}

std::vector<CardPair> UnitUtility::FindCards(const NarrowCardParameter& parameter, const std::vector<int>& ignoreNoList,
                                             CardSortPriority priority, bool descendingOrder) {
  std::vector<CardPair> cards = CreateCardPairListByPlayerCardList(GetPlayerCardList());
  std::erase_if(cards, [&](const CardPair& card) {
    return std::ranges::count(ignoreNoList, card.playerCard.CardNo) || !parameter.Check(card);
  });
  return SortCardPairList(cards, priority, descendingOrder);
}

// The best ones first; equal cards stay in their order.
template <class ValueOf> static std::vector<CardPair> BestFirst(const std::vector<CardPair>& cards, ValueOf valueOf) {
  std::vector<std::pair<decltype(valueOf(cards[0])), const CardPair*>> values;
  values.reserve(cards.size());
  for (const CardPair& card : cards) values.emplace_back(valueOf(card), &card);
  std::ranges::stable_sort(values, std::greater(), [](const auto& value) { return value.first; });
  std::vector<CardPair> sorted;
  sorted.reserve(cards.size());
  for (const auto& [value, card] : values) sorted.push_back(*card);
  return sorted;
}

// ---- units

bool UnitUtility::IsSameCard(const MasterCard& card, const MasterCard& other) {
  const bool isRarest = card.CardRarity >= int(RarityType::UR);
  return isRarest ? card.CardId == other.CardId : MasterCardUtility::SameCardContainEvolve(other, card);
}
static bool Defends(const MasterCard& card) {
  const MasterSkill* skill = card.SkillId ? MasterSkillUtility::FetchMasterSkill(card.SkillId) : nullptr;
  return skill && GameEnumUtility::SkillCategoryDefense(SkillCategory(skill->SkillCategory));
}
UnitUtility::MainCards UnitUtility::GetMainCardList(const std::vector<CardPair>& cards, MainCardSortPriority wish) {
  MainCards main;
  const auto isThere = [&](const MasterCard& card) {
    return std::ranges::any_of(main.cards, [&](const CardPair& one) { return IsSameCard(card, *one.masterCard); });
  };
  const auto isWished = [&](const MasterCard& card) {
    if (wish == MainCardSortPriority::IgnoreHealAndGuardSkill) return !Defends(card);
    return wish != MainCardSortPriority::IgnoreSameCharacter ||
           std::ranges::none_of(main.cards,
                                [&](const CardPair& one) { return one.masterCard->CharacterId == card.CharacterId; });
  };
  for (const bool isSecondTry : {false, true}) {
    if (main.cards.size() == MainCardNoListLength) break;
    main.isSuccess = !isSecondTry;
    for (const CardPair& card : cards)
      if (main.cards.size() < MainCardNoListLength && !isThere(*card.masterCard) &&
          (isSecondTry || isWished(*card.masterCard)))
        main.cards.push_back(card);
  }
  Assert(main.cards.size() == MainCardNoListLength, "the player has too few cards for a unit");
  return main;
}

UnitUtility::SortedUnit UnitUtility::SortUnitNo(int unitNo, AttributeType musicAttribute, CardParameterType parameter,
                                                MainCardSortPriority wish) {
  const Api::PlayerUnit* held = GetUnit(unitNo);
  if (!held) return {};
  const bool bySkill = wish == MainCardSortPriority::SkillLevelPriority;
  const auto valueOf = [&](const CardPair& card) {
    return std::pair(bySkill ? card.playerCard.SkillLevel : 0,
                     ParametersOf(card, true, musicAttribute)[size_t(parameter)]);
  };
  const MainCards main =
      GetMainCardList(BestFirst(CreateCardPairListByPlayerCardList(GetPlayerCardList()), valueOf), wish);
  SortedUnit sorted{*held, main.isSuccess};
  sorted.unit.MainCardNoList.resize(MainCardNoListLength);
  sorted.unit.CostumeIdList.resize(MainCardNoListLength);
  for (size_t i = 0; i < MainCardNoListLength; ++i) {
    const CardPair card = i < main.cards.size() ? main.cards[i] : CardPair();
    if (std::exchange(sorted.unit.MainCardNoList[i], card.playerCard.CardNo) != card.playerCard.CardNo)
      sorted.unit.CostumeIdList[i] = card.masterCard ? card.masterCard->CostumeId : 0;
  }
  return sorted;
}

std::vector<int> UnitUtility::SortSubCardNoList(const std::vector<int>& mainCardNoList, AttributeType musicAttribute) {
  std::vector<CardPair> others = CreateCardPairListByPlayerCardList(GetPlayerCardList());
  std::erase_if(others,
                [&](const CardPair& card) { return std::ranges::count(mainCardNoList, card.playerCard.CardNo) > 0; });
  others = BestFirst(others, [&](const CardPair& card) {
    return ParametersOf(card, false, musicAttribute)[size_t(CardParameterType::All)];
  });
  std::vector<int> numbers(SubCardNoListLength);
  for (size_t i = 0; i < std::min(numbers.size(), others.size()); ++i) numbers[i] = others[i].playerCard.CardNo;
  return numbers;
}
MasterCardUtility::CardParameters UnitUtility::Strength(const std::vector<int>& main,
                                                        const std::vector<int>& supporting,
                                                        const std::optional<Api::PlayerGuestSummary>& guest,
                                                        AttributeType musicAttribute) {
  auto sum = GetCardParamList(main, true, musicAttribute);
  const auto add = [&](const MasterCardUtility::CardParameters& more) {
    for (size_t i = 0; i < sum.size(); ++i) sum[i] += more[i];
  };
  add(GetCardParamList(supporting, false, musicAttribute));
  if (guest && guest->CenterCardId)
    add(MasterCardUtility::CardParameter(MasterCardUtility::FetchMasterCard(guest->CenterCardId),
                                         guest->CenterCardLevel, true, guest->CenterCardLimitBreak, musicAttribute));
  return sum;
}
}  // namespace Live
