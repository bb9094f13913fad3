#include "tools/server/game/player.h"

#include "game/api/records/data/characters.h"
#include "game/api/records/data/lives.h"
#include "game/api/records/data/stories.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/master/tables/cards.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/materials.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/stories.h"
#include "tools/server/game/game.h"

namespace server {
Player::Player(Game& game, int id)
    : game(game), id(id), info(All<PlayerInfo>().Keep(id)), state(All<PlayerState>().Keep(id)) {
  savedProfile_ = Profile();
}
void Player::Load(const Table& table, AnyRecords& records) {
  game.PrepareTable(table);
  records.Load(game.file, id);
  // The tables may lack one for a while, and a damaged record may name one that never was.
  const Master& master = game.master;
  if (auto* cards = dynamic_cast<Records<PlayerCard>*>(&records))
    cards->Hide([&](const PlayerCard& card) { return !master.One<&MasterCard::CardId>(card.CardId); });
  if (auto* songs = dynamic_cast<Records<PlayerLivePlay>*>(&records))
    songs->Hide([&](const PlayerLivePlay& best) {
      const auto* play = master.One<&MasterLivePlay::LivePlayId>(best.LivePlayId);
      return !play || !master.One<&MasterMusic::MusicId>(play->MusicId);
    });
  if (auto* stories = dynamic_cast<Records<PlayerMainStory>*>(&records))
    stories->Hide(
        [&](const PlayerMainStory& one) { return !master.One<&MasterMainStory::MainStoryId>(one.MainStoryId); });
}
std::string Player::Profile() const { return ToJson(info) + ToJson(state); }
bool Player::IsChanged() {
  return Profile() != savedProfile_ || std::ranges::any_of(records_, [](auto& one) { return one.second->IsChanged(); });
}
void Player::Save() {
  if (std::string profile = Profile(); profile != savedProfile_) {
    Change<PlayerInfo>(id), Change<PlayerState>(id);
    savedProfile_ = std::move(profile);
  }
  for (const auto& [type, records] : records_) records->Save(game.file, id);
  hasPaid = false;
}

// ---- possessions

// Coins, stones and points, which are numbers in the profile.
struct Money {
  ItemType type;
  int PlayerInfo::*count;
  const char* most;  // the setting with the limit
};
constexpr Money kMoney[] = {{ItemType::PaidMoneyFree, &PlayerInfo::PaidMoneyFree, "vorlain_stone_max"},
                            {ItemType::PaidMoney, &PlayerInfo::PaidMoney, "vorlain_stone_max"},
                            {ItemType::Money, &PlayerInfo::Money, "vorlain_coin_max"},
                            {ItemType::FriendPoint, &PlayerInfo::FriendPoint, "friend_point_max"},
                            {ItemType::SecondMoney, &PlayerInfo::ExchangePoint, "memory_stone_max"}};
static const Money* MoneyOf(ItemType type) {  // null: these are items
  const auto found = std::ranges::find(kMoney, type, &Money::type);
  return found == std::end(kMoney) ? nullptr : found;
}

int& Player::CountOf(ItemType type, int id) {
  if (const Money* money = MoneyOf(type)) return info.*money->count;
  switch (type) {
    case ItemType::Costume: return Change<PlayerCostumeList>(id).Count;
    case ItemType::Strengthen: return Change<PlayerStrengthenItem>(id).Count;
    case ItemType::EvolveMaterial: return Change<PlayerEvolveMaterial>(id).Count;
    default: return Change<PlayerItem>(id).Count;
  }
}
int Player::MostOf(ItemType type, int id) const {
  const Master& master = game.master;
  if (const Money* money = MoneyOf(type)) return master.Setting(money->most);
  const auto mostOf = [](const auto* row) { return row ? row->MaxStackNum : 0; };
  switch (type) {
    case ItemType::Card: return master.One<&MasterCard::CardId>(id) ? info.CardBoxSize : 0;
    case ItemType::Costume: return master.Setting("costume_max");
    case ItemType::Strengthen: return mostOf(master.One<&MasterStrengthenItem::StrengthenItemId>(id));
    case ItemType::EvolveMaterial: return mostOf(master.One<&MasterEvolveMaterial::EvolveMaterialId>(id));
    default: return mostOf(master.One<&MasterItem::ItemId>(id));
  }
}

int Player::Count(ItemType type, int id) {
  if (const Money* money = MoneyOf(type)) return info.*money->count;
  const auto countOf = [](const auto* stack) { return stack ? stack->Count : 0; };
  switch (type) {
    case ItemType::Costume: return countOf(Find<PlayerCostumeList>(id));
    case ItemType::Strengthen: return countOf(Find<PlayerStrengthenItem>(id));
    case ItemType::EvolveMaterial: return countOf(Find<PlayerEvolveMaterial>(id));
    case ItemType::Title: return Find<OwnedTitle>(id) != nullptr;
    case ItemType::Card: return int(std::ranges::count(All<PlayerCard>(), id, &PlayerCard::CardId));
    default: return id / 1'000'000 == int(type) ? countOf(Find<PlayerItem>(id)) : 0;
  }
}
PlayerCoinInfo Player::Stones() const {
  return {info.PaidMoney + info.PaidMoneyFree, info.PaidMoney, info.PaidMoneyFree};
}

// There is no room for what the tables lack, so that a present waits until they have it again.
int Player::RoomFor(ItemType type, int id) {
  return MostOf(type, id) - (type == ItemType::Card ? int(All<PlayerCard>().size()) : Count(type, id));
}
bool Player::HasRoomFor(const Thing& thing) {
  return thing.type == ItemType::Title || thing.count <= RoomFor(thing.type, thing.id);
}
void Player::Give(const Thing& thing, PresentReasonType reason) {
  Check(thing.count >= 0);
  if (!thing.count) return;  // a table can say so
  if (!HasRoomFor(thing)) return void(Send(thing, reason));
  if (thing.type == ItemType::Title) Change<OwnedTitle>(thing.id);
  else if (thing.type != ItemType::Card) CountOf(thing.type, thing.id) += thing.count;
  else
    for (int i = 0; i < thing.count; ++i) GiveCard(thing.id);
}
void Player::GiveBought(const Thing& thing) {
  if (HasRoomFor(thing)) Give(thing);
  else if (PlayerPresent* const present = Send(thing, PresentReasonType::SystemGift)) present->ExpireTime = 0;
}
void Player::GiveCard(int cardId) {
  const MasterCard* master = game.master.One<&MasterCard::CardId>(cardId);
  Check(master);
  PlayerCard& card = Change<PlayerCard>(++state.LastCardNo);
  card.CardId = cardId;
  card.Level = card.SkillLevel = 1;
  Collect(*master);
}
void Player::Collect(const MasterCard& card) {
  if (Find<CollectedCard>(card.CardId)) return;
  Change<CollectedCard>(card.CardId);
  AddCostume(card);
  if (card.CardStoryId) UnlockPersonalStories();
}
void Player::AddCostume(const MasterCard& card) {
  const PlayerCharacter* idol = Find<PlayerCharacter>(card.CharacterId);
  if (card.CostumeId && idol && !std::ranges::count(idol->CostumeIdList, card.CostumeId))
    Change<PlayerCharacter>(card.CharacterId).CostumeIdList.push_back(card.CostumeId);
}

void Player::Take(const Thing& thing, Error ifShort) {
  Check(thing.count > 0);
  Check(Count(thing.type, thing.id) >= thing.count, ifShort);
  CountOf(thing.type, thing.id) -= thing.count;
  hasPaid = true;
}
void Player::TakeStones(int count) {  // 0: for what the tables give away
  Check(count >= 0);
  Check(count <= Stones().TotalCoin, Error::StonesShort);
  const int free = std::min(count, info.PaidMoneyFree);
  info.PaidMoneyFree -= free;
  info.PaidMoney -= count - free;
  hasPaid = true;
}

PlayerPresent* Player::Send(const Thing& thing, PresentReasonType reason, int reasonId1, int reasonId2) {
  constexpr int kDays = 30;
  if (thing.count <= 0 || (thing.type == ItemType::Title && HasTitle(thing.id))) return nullptr;
  PlayerPresent& present = Change<PlayerPresent>(++state.LastPresentNo);
  present.ItemType = int(thing.type);
  present.ItemId = thing.id;
  present.ItemCount = thing.count;
  present.ReasonType = int(reason);
  if (reason == PresentReasonType::SystemGift) present.WordId = "WRD58000005";  // from the harbour
  present.ReasonId1 = reasonId1;
  present.ReasonId2 = reasonId2;
  present.PresentTime = game.now;
  present.ExpireTime = game.now + kDays * 24 * 3600;
  return &present;
}

// Items of a festival are of no use after its results. The next one has others with the same name.
int64_t Player::EndOf(const PlayerPresent& present) const {
  const auto* festival = present.ItemType == int(ItemType::Event)
                             ? game.master.One<&MasterMarathonConfig::EventId>(present.ItemId)
                             : nullptr;
  return festival && present.ExpireTime ? std::min(present.ExpireTime, festival->ResultEndTime) : present.ExpireTime;
}
bool Player::IsWaiting(const PlayerPresent& present) const {
  const int64_t end = EndOf(present);
  return !end || game.now < end;
}
bool Player::HasTitle(int id) {
  return Find<OwnedTitle>(id) || std::ranges::any_of(All<PlayerPresent>(), [&](const PlayerPresent& present) {
           return present.ItemType == int(ItemType::Title) && present.ItemId == id && IsWaiting(present);
         });
}

int Player::Today() const {
  constexpr int kWeek = 7;  // nobody waits for days that are farther away
  const auto day = int(game.Today());
  int latest = day;
  for (const int one : state.LoginDays)
    if (one <= day + kWeek) latest = std::max(latest, one);
  return latest;
}
bool Player::IsFirstLogin() const {
  return !std::ranges::count(state.LoginDays, int(game.Today())) && game.Day(state.LastLogin) != game.Today();
}

// ---- stamina and rank

// The game calculates the current stamina from the last profile that it has received. So these two numbers only change
// together, and only when stamina is won or spent.
static int RecoveryTime(const Master& master) {
  return PlayerRules::RecoveryTime(master.Setting("life_recovery_time"));
}
int Player::Stamina() const { return PlayerRules::StaminaAt(info, game.now, RecoveryTime(game.master)); }
void Player::AddStamina(int points) {
  const int before = Stamina(), cycle = RecoveryTime(game.master);
  // The time that has passed for the next point is kept.
  info.StaminaRecoverTime =
      before < info.MaxStamina ? info.StaminaRecoverTime + int64_t(before - info.Stamina) * cycle : game.now;
  info.Stamina = Counted(double(before) + points);
  hasPaid |= points < 0;
}
int HighestRank(const Master& master) {
  return PlayerRules::HighestRank(master.All<MasterPlayerLevel>(), master.Setting("player_level_cap"));
}
void Player::AddExp(int exp) {
  info.Exp = Counted(info.Exp + exp);
  const int highest = HighestRank(game.master);
  while (info.Level < highest) {
    const auto* row = game.master.One<&MasterPlayerLevel::PlayerLevel>(info.Level);
    const auto* next = game.master.One<&MasterPlayerLevel::PlayerLevel>(info.Level + 1);
    if (!row || !next || info.Exp < row->TotalExp + row->RequireExp) return;
    ++info.Level;
    AddStamina(next->MaxStaminaNum);
    info.MaxStamina = next->MaxStaminaNum;
    Did(Deed::PlayerLevel, info.Level);
  }
}
}  // namespace server
