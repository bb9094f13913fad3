// Conversions between the enumerations of the game.
#pragma once

#include <vector>

#include "game/data/config/game_enums.h"

namespace Live {
namespace GameEnumUtility {
// Conversions between values and sets of bits. A value without a bit gives 0.
RarityBitFlg RarityTypeConvToBitflg(RarityType type);
std::vector<RarityType> RarityBitFlgConvToType(RarityBitFlg type);
ItemBitFlg ItemTypeConvToBitflg(ItemType type);
std::vector<ItemType> ItemBitFlgConvToType(ItemBitFlg type);

RarityType GetEvolveRarity(RarityType rarity);  // of the card once it is evolved
RarityType GetBeforeEvolveRarity(RarityType rarity);

constexpr ItemType ConvItemIdToType(int itemId) { return ItemType(itemId / 1'000'000); }
constexpr bool SkillCategoryDefense(SkillCategory type) {
  return type >= SkillCategory::DamageDown && type <= SkillCategory::HealByTiming;
}
}  // namespace GameEnumUtility

namespace EventEnumUtility {
constexpr bool IsReleasedEventState(EventState state) { return state != EventState::NotYet; }
constexpr bool IsCurrentEventState(EventState state) { return state >= EventState::NowOpen && state < EventState::End; }
constexpr bool IsPlayableEventState(EventState state) {
  return state == EventState::NowOpen || state == EventState::NowOpen_After;
}
constexpr bool IsResultEventState(EventState state) {
  return state == EventState::WaitResult || state == EventState::Result;
}
constexpr bool IsEndedEventState(EventState state) { return state >= EventState::WaitResult; }
}  // namespace EventEnumUtility
}  // namespace Live
