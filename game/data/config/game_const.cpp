/*
 * Finds the message ids under which item types and difficulties are named. Terms and units of
 * items come from one table indexed by the value of ItemType, the other ids from switches. The
 * views point to string literals, so callers may keep them.
 */
#include "game/data/config/game_const.h"

#include <iterator>

#include "game/data/config/game_enum_utility.h"

namespace Live {
RarityType GameConst::ToSimpleRarity(RarityType rarity) { return GameEnumUtility::GetBeforeEvolveRarity(rarity); }

namespace {
struct ItemWords {
  std::string_view term, unit;
};
constexpr std::string_view kPieces = "WRD00001000", kSheets = "WRD00001002";
// The row is the value of the ItemType, so the order must be that of the enumeration and a new
// type needs its row at the same place. FriendPoint has a name but no unit.
constexpr ItemWords kItemWords[] = {
    {"", ""},                        // NONE
    {"WRD20000002", kPieces},        // MaxStaminaRecovery
    {"WRD20000003", kPieces},        // StaminaRecovery
    {"WRD20000004", kPieces},        // PaidMoneyFree
    {"WRD20000004", kPieces},        // PaidMoney
    {"WRD20000005", kSheets},        // Strengthen
    {"WRD20000006", kPieces},        // EvolveMaterial
    {"WRD00001005", kSheets},        // Money
    {"WRD20000007", ""},             // FriendPoint
    {"WRD20000008", kPieces},        // SecondMoney
    {"WRD20000009", kPieces},        // CostumeCopy
    {"WRD20000010", kPieces},        // Title
    {"WRD20000011", kSheets},        // GachaTicket
    {"WRD20000012", kPieces},        // StoryRelease
    {"WRD20000013", kSheets},        // MiniGamePlayTicket
    {"WRD20000014", "WRD00001016"},  // Costume
    {"WRD20000015", kSheets},        // ExchangeTicket
    {"WRD20000016", kPieces},        // Event
    {"WRD20000017", "WRD00001006"},  // Music
    {"WRD20000001", kSheets},        // Card
    {"WRD20000018", kSheets},        // RehearsalTicket
    {"WRD20000019", "WRD00001008"},  // Story
};
// Row 0, with its empty ids, serves values outside the table. A negative value becomes a huge
// size_t and ends there too: with 22 rows, Story (21) is the last one found, while 22 and -1 both
// give row 0.
const ItemWords& WordsOf(ItemType type) { return kItemWords[size_t(type) < std::size(kItemWords) ? size_t(type) : 0]; }
}  // namespace

std::string_view GameConst::GetItemGeneralTermWrdId(ItemType type) { return WordsOf(type).term; }
std::string_view GameConst::GetItemUnitWrdId(ItemType type) { return WordsOf(type).unit; }

// Knows three groups: cards, tickets and the rest. Unlike the functions above it has no empty
// answer, so NONE and unknown numbers also count as the rest.
std::string_view GameConst::GetExchangeItemTypeWrdId(ItemType itemType) {
  switch (itemType) {
    case ItemType::Card: return "WRD80001143";
    case ItemType::GachaTicket:
    case ItemType::MiniGamePlayTicket:
    case ItemType::ExchangeTicket:
    case ItemType::RehearsalTicket: return "WRD80001144";
    default: return "WRD80001145";
  }
}

// A switch and not a table, because the values jump from Expert (4) to Tutorial (8). NONE and the
// numbers between give an empty id.
std::string_view GameConst::GetDifficultyWrdId(DifficultyType difficulty) {
  switch (difficulty) {
    case DifficultyType::Easy: return "WRD80001146";
    case DifficultyType::Normal: return "WRD80001147";
    case DifficultyType::Hard: return "WRD80001148";
    case DifficultyType::Expert: return "WRD80001149";
    case DifficultyType::Tutorial: return "WRD80001150";
    case DifficultyType::MusicVideo: return "WRD80001151";
    default: return "";
  }
}
}  // namespace Live
