#include "game/data/config/game_const.h"

#include <iterator>

#include "game/data/config/game_enum_utility.h"

namespace Live {
RarityType GameConst::ToSimpleRarity(RarityType rarity) { return GameEnumUtility::GetBeforeEvolveRarity(rarity); }

namespace {
struct ItemWords {
  std::string_view term, unit;
};
constexpr std::string_view pieces = "WRD00001000", sheets = "WRD00001002";
constexpr ItemWords itemWords[] = {
    {"", ""},                        // NONE
    {"WRD20000002", pieces},         // MaxStaminaRecovery
    {"WRD20000003", pieces},         // StaminaRecovery
    {"WRD20000004", pieces},         // PaidMoneyFree
    {"WRD20000004", pieces},         // PaidMoney
    {"WRD20000005", sheets},         // Strengthen
    {"WRD20000006", pieces},         // EvolveMaterial
    {"WRD00001005", sheets},         // Money
    {"WRD20000007", ""},             // FriendPoint
    {"WRD20000008", pieces},         // SecondMoney
    {"WRD20000009", pieces},         // CostumeCopy
    {"WRD20000010", pieces},         // Title
    {"WRD20000011", sheets},         // GachaTicket
    {"WRD20000012", pieces},         // StoryRelease
    {"WRD20000013", sheets},         // MiniGamePlayTicket
    {"WRD20000014", "WRD00001016"},  // Costume
    {"WRD20000015", sheets},         // ExchangeTicket
    {"WRD20000016", pieces},         // Event
    {"WRD20000017", "WRD00001006"},  // Music
    {"WRD20000001", sheets},         // Card
    {"WRD20000018", sheets},         // RehearsalTicket
    {"WRD20000019", "WRD00001008"},  // Story
};
const ItemWords& WordsOf(ItemType type) { return itemWords[size_t(type) < std::size(itemWords) ? size_t(type) : 0]; }
}  // namespace

std::string_view GameConst::GetItemGeneralTermWrdId(ItemType type) { return WordsOf(type).term; }
std::string_view GameConst::GetItemUnitWrdId(ItemType type) { return WordsOf(type).unit; }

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
