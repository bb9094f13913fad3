// The cards of a player without an account: they level up, and can be sorted and filtered.
#pragma once

#include <set>

#include "game/data/master/queries/cards.h"

namespace Live {
using namespace engine;

struct OwnedCard {
  int number = 0;  // in the order in which they came
  const Live::MasterCard* master = nullptr;
  int level = 1, limitBreak = 0, skillLevel = 1;
  Live::MasterCardUtility::CardParameters values{};  // as it is

  int MaxLevel() const { return Live::MasterCardBaseUtility::FindMaxLevel(master->CardRarity); }
  int MaxLimitBreak() const { return Live::MasterCardBaseUtility::FindMaxLimitBreak(master->CardRarity); }
  Live::MasterCardUtility::CardParameters ValuesAt(int itsLevel, int itsLimitBreak) const {
    return Live::MasterCardUtility::CardParameter(master, itsLevel, true, itsLimitBreak, Live::AttributeType::NONE);
  }
  void Measure() { values = ValuesAt(level, limitBreak); }  // after it has changed
};

// Which cards are shown, and in which order.
struct CardChoice {
  enum class Key { Received, Rarity, Level, Member, Life, Vocal, Dance, Visual, Physical, Mental };
  Key key = Key::Received;
  bool isRising = false;
  int person = 0;                               // only hers; 0: all
  std::set<int> rarities, attributes;           // only these; none: all
  bool canEvolve = false, canPractice = false;  // only those

  int Filters() const { return int(rarities.size() + attributes.size()) + canEvolve + canPractice; }
  bool Shows(const OwnedCard& card) const;
  std::pair<int, int> Rank(const OwnedCard& card) const;
};
}  // namespace Live
