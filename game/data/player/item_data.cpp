#include "game/data/player/item_data.h"

#include <algorithm>

#include "game/data/config/game_const.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/common.h"
#include "game/data/master/queries/items.h"
#include "game/data/master/queries/songs.h"
#include "game/data/master/queries/strengthening.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
using ItemUtility::Row;

Row ItemUtility::FetchRelevantMasterData(Live::ItemType type, int itemId) {
  const auto orNone = [](auto row) { return row ? Row(row) : Row(); };
  using enum Live::ItemType;
  switch (type) {
    case Strengthen: return orNone(MasterStrengthenItemUtility::FetchMasterStrengthenItem(itemId));
    case EvolveMaterial: return orNone(MasterEvolveMaterialUtility::FetchMasterEvolveMaterial(itemId));
    case Title: return orNone(MasterTitleUtility::FetchMasterTitle(itemId));
    case Costume: return orNone(MasterCostumeUtility::FetchMasterCostume(itemId));
    case Music: return orNone(MasterMusicUtility::FetchMasterMusic(itemId));
    case Card: return orNone(MasterCardUtility::FetchMasterCard(itemId));
    default:
      if (type <= NONE || type > RehearsalTicket || IsNonDefinedMasterItemType(type)) return {};
      return orNone(MasterItemUtility::FetchMasterItem(itemId));
  }
}

// ---- names, icons and limits from the rows of all tables

static std::string NameOf(const Row& any) {
  return std::visit(
      [](auto row) -> std::string {
        if constexpr (requires { row->ItemName(); }) return row->ItemName();
        else if constexpr (requires { row->MaterialName(); }) return row->MaterialName();
        else if constexpr (requires { row->TitleName(); }) return row->TitleName();
        else if constexpr (requires { row->CostumeName(); }) return row->CostumeName();
        else if constexpr (requires { row->CardName(); }) return row->CardName();
        else if constexpr (requires { row->Name(); }) return row->Name();
        else return {};
      },
      any);
}
static std::string DescriptionOf(const Row& any) {
  return std::visit(
      [](auto row) -> std::string {
        if constexpr (requires { row->ItemText(); }) return row->ItemText();
        else if constexpr (requires { row->MaterialText(); }) return row->MaterialText();
        else if constexpr (requires { row->ClearText(); }) return row->ClearText();
        else if constexpr (requires { row->CostumeText(); }) return row->CostumeText();
        else return {};
      },
      any);
}

int ItemData::MaxStackCount() const {
  using enum MasterCommonKeyType;
  switch (ItemType) {
    case Live::ItemType::PaidMoney:
    case Live::ItemType::PaidMoneyFree: return MasterCommonUtility::GetNumber(vorlain_stone_max, 1);
    case Live::ItemType::Money: return MasterCommonUtility::GetNumber(vorlain_coin_max, 1);
    case Live::ItemType::FriendPoint: return MasterCommonUtility::GetNumber(friend_point_max, 1);
    case Live::ItemType::SecondMoney: return MasterCommonUtility::GetNumber(memory_stone_max, 1);
    case Live::ItemType::Costume: return MasterCommonUtility::GetNumber(costume_max, 1);
    default: break;
  }
  return std::visit(
      [](auto row) {
        if constexpr (requires { row->MaxStackNum; }) return row->MaxStackNum;
        else return 1;
      },
      ItemUtility::FetchRelevantMasterData(ItemType, ItemId));
}
int ItemData::SortNum() const {
  return std::visit(
      [](auto row) {
        if constexpr (requires { row->CostumeSortNum; }) return row->CostumeSortNum;
        else if constexpr (requires { row->AlbumSortNo; }) return row->AlbumSortNo;
        else if constexpr (requires { row->SortNum; }) return row->SortNum;
        else if constexpr (requires { row->ItemId; }) return row->ItemId;
        else return 0;
      },
      ItemUtility::FetchRelevantMasterData(ItemType, ItemId));
}
AttributeType ItemData::Attribute() const {
  return std::visit(
      [](auto row) {
        if constexpr (requires { row->Attribute; }) return AttributeType(row->Attribute);
        else return AttributeType::NONE;
      },
      ItemUtility::FetchRelevantMasterData(ItemType, ItemId));
}

// ---- texts

std::string ItemData::ItemName() const { return ItemUtility::ToMatchedItemText(*this); }
std::string ItemData::SimpleItemName() const {
  return ItemType > Live::ItemType::NONE && ItemType <= Live::ItemType::Story ? ItemUtility::ToOneItemText(*this) : "";
}
std::string ItemData::ItemDescription() const {
  using enum Live::ItemType;
  switch (ItemType) {
    case PaidMoneyFree: return TextOf("WRD80001344");
    case PaidMoney: return TextOf("WRD80001345");
    case Money: return TextOf("WRD80001346");
    case FriendPoint: return TextOf("WRD80001347");
    case SecondMoney: return TextOf("WRD80001348");
    case Music: return TextOf("WRD80001342");
    case Card: return TextOf("WRD80001343");
    case Story: return TextOf("WRD80001349");
    default: return DescriptionOf(ItemUtility::FetchRelevantMasterData(ItemType, ItemId));
  }
}
std::string ItemData::ItemCountText() const { return ItemUtility::GetItemCountText(ItemType, Count); }
std::string ItemData::ItemUseCountText() const { return ItemUtility::GetItemCountText(ItemType, UseCount); }

std::string ItemUtility::UnitOf(Live::ItemType type) {
  const std::string_view unit = GameConst::GetItemUnitWrdId(type);
  return unit.empty() ? "" : TextOf(std::string(unit));
}
std::string ItemUtility::ErrorText(const ItemDataSimple& item) {
  return "Not Found Item Title Text. " + item.ToString();
}
std::string ItemUtility::GetItemCountText(Live::ItemType type, int count) {
  return Format(" {0:N0}", count) + UnitOf(type);
}
static std::string GeneralTermOf(ItemType type) {
  const std::string_view term = GameConst::GetItemGeneralTermWrdId(type);
  return term.empty() ? "" : TextOf(std::string(term));
}
std::string ItemUtility::ToGeneralItemText(const ItemDataSimple& item) {
  return GeneralTermOf(item.itemType) + GetItemCountText(item.itemType, item.itemCount);
}

// Empty: there is no such item.
static std::string OneName(const ItemDataSimple& item) {
  if (ItemUtility::IsNonDefinedMasterItemType(item.itemType)) return GeneralTermOf(item.itemType);
  if (item.itemType == ItemType::Event) {
    const EventData event = EventUtility::FindEventData(item.itemId);
    return event.EventId ? event.EventItemName() : "";
  }
  return NameOf(ItemUtility::FetchRelevantMasterData(item.itemType, item.itemId));
}
std::string ItemUtility::ToOneItemText(const ItemDataSimple& item) {
  const std::string name = OneName(item);
  return name.empty() ? ErrorText(item) : name;
}
std::string ItemUtility::ToMultipleItemText(const ItemDataSimple& item, bool isHighlightItemCount) {
  const std::string name = OneName(item);
  if (name.empty()) return ErrorText(item);
  return name + Format(isHighlightItemCount ? " <color=#ff0033>×{0:N0}</color>" : " ×{0:N0}", item.itemCount);
}

// ---- the player's

ItemData ItemUtility::GetPlayerItem(Live::ItemType type, int itemId) {
  PlayerData& player = Player();
  const auto in = [&](const ItemDataList& list) {
    const auto found = std::ranges::find(list, itemId, [](const auto& item) { return item->ItemId; });
    return found == list.end() ? 0 : (*found)->Count;
  };
  const auto count = [&] {
    using enum Live::ItemType;
    switch (type) {
      case NONE:
      case Story: return 0;
      case Strengthen: return in(player.StrengthenItemList());
      case EvolveMaterial: return in(player.EvolveMaterialList());
      case Costume: return in(player.CostumeList());
      case PaidMoneyFree: return player.PlayerCoinInfo.FreeCoin;
      case PaidMoney: return player.PlayerCoinInfo.PaidCoin;
      case Money: return player.PlayerInfo.Money;
      case FriendPoint: return player.PlayerInfo.FriendPoint;
      case SecondMoney: return player.PlayerInfo.ExchangePoint;
      case Card: return int(std::ranges::count(player.CardList, itemId, &Api::PlayerCard::CardId));
      case Title: Assert(false, "titles are not counted"); return 0;
      case Music: Assert(false, "songs are not counted"); return 0;
      default: return type > NONE && type < Story ? in(player.ItemList()) : 0;
    }
  };
  return {type, itemId, count()};
}

int ItemUtility::GetStaminaRecoverValue(const ItemData& item) {
  const MasterItem* const row = IsStaminaRecoverItem(item.ItemType) ? item.Master<MasterItem>() : nullptr;
  return row ? item.UseCount * PlayerRules::StaminaOf(*row, Player().PlayerInfo.MaxStamina) : 0;
}
int ItemUtility::GetStaminaRecoverValue(const ItemDataList& items) {
  int sum = 0;
  for (const auto& item : items) sum += GetStaminaRecoverValue(*item);
  return sum;
}
std::vector<ItemDataSimple> ItemUtility::ConvertItemDataList(const std::vector<Api::PlayerPresent>& presents) {
  std::vector<ItemDataSimple> items;
  for (const Api::PlayerPresent& present : presents)
    items.emplace_back(Live::ItemType(present.ItemType), present.ItemId, present.ItemCount);
  return items;
}
}  // namespace Live
