// The cards of a player without an account. They can level up, and lists can sort and filter them.
#pragma once

#include <set>

#include "game/data/master/queries/cards.h"

namespace Live {
using namespace engine;

struct OwnedCard {
  int number = 0;  // cards are numbered in the order in which the player received them
  const Live::MasterCard* master = nullptr;
  int level = 1, limitBreak = 0, skillLevel = 1;
  Live::MasterCardUtility::CardParameters values{};  // its parameters at the current level

  int MaxLevel() const { return Live::MasterCardBaseUtility::FindMaxLevel(master->CardRarity); }
  int MaxLimitBreak() const { return Live::MasterCardBaseUtility::FindMaxLimitBreak(master->CardRarity); }
  Live::MasterCardUtility::CardParameters ValuesAt(int itsLevel, int itsLimitBreak) const {
    return Live::MasterCardUtility::CardParameter(master, itsLevel, true, itsLimitBreak, Live::AttributeType::NONE);
  }
  void Measure() { values = ValuesAt(level, limitBreak); }  // call it after each change of level or limitBreak
};

// The filters and the order of a list of cards.
struct CardChoice {
  enum class Key { Received, Rarity, Level, Member, Life, Vocal, Dance, Visual, Physical, Mental };
  Key key = Key::Received;
  bool isRising = false;
  int person = 0;                               // shows only the cards of this idol; 0: all
  std::set<int> rarities, attributes;           // shows only these; an empty set shows all
  bool canEvolve = false, canPractice = false;  // shows only such cards

  int Filters() const { return int(rarities.size() + attributes.size()) + canEvolve + canPractice; }
  bool Shows(const OwnedCard& card) const;
  std::pair<int, int> Rank(const OwnedCard& card) const;
};
}  // namespace Live
