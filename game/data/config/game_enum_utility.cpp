/*
 * Converts between values and bits, and between plain and evolved rarities, by arithmetic on the
 * numbers of the enumerations. Two templates do the work for bits; the public functions add the
 * last value that has one.
 */
#include "game/data/config/game_enum_utility.h"

namespace Live {
// Bit n - 1 stands for the kind of value n, up to the last one.
template <class Bits, class Kind> static Bits BitOf(Kind kind, Kind last) {
  // URPlus is 8 and gives 1 << 7, or 128. Values outside 1 to last give 0, which also keeps the
  // shift within range.
  return int(kind) >= 1 && kind <= last ? Bits(1 << (int(kind) - 1)) : Bits();
}
template <class Kind, class Bits> static std::vector<Kind> KindsOf(Bits bits, Kind last) {
  std::vector<Kind> kinds;
  // Stops at the last kind, so higher bits are dropped without notice. No bits give an empty list.
  for (int kind = 1; kind <= int(last); ++kind)
    if (int(bits) >> (kind - 1) & 1) kinds.push_back(Kind(kind));
  return kinds;
}

RarityBitFlg GameEnumUtility::RarityTypeConvToBitflg(RarityType type) {
  return BitOf<RarityBitFlg>(type, RarityType::URPlus);
}
std::vector<RarityType> GameEnumUtility::RarityBitFlgConvToType(RarityBitFlg type) {
  return KindsOf(type, RarityType::URPlus);
}
ItemBitFlg GameEnumUtility::ItemTypeConvToBitflg(ItemType type) {
  return BitOf<ItemBitFlg>(type, ItemType::RehearsalTicket);
}
std::vector<ItemType> GameEnumUtility::ItemBitFlgConvToType(ItemBitFlg type) {
  return KindsOf(type, ItemType::RehearsalTicket);
}

RarityType GameEnumUtility::GetBeforeEvolveRarity(RarityType rarity) {
  const int value = int(rarity);
  // Plain forms are odd and the evolved ones follow them, so the integer division brings both to
  // the same number: SR (5) and SRPlus (6) both give 2 * 2 + 1 = 5.
  return value >= 1 && rarity <= RarityType::URPlus ? RarityType((value - 1) / 2 * 2 + 1) : RarityType::NONE;
}
RarityType GameEnumUtility::GetEvolveRarity(RarityType rarity) {
  const RarityType before = GetBeforeEvolveRarity(rarity);
  // Goes back to the plain form first, so that URPlus stays URPlus and does not run past the end.
  return before == RarityType::NONE ? before : RarityType(int(before) + 1);
}
}  // namespace Live
