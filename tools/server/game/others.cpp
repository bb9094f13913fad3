#include "tools/server/game/others.h"

#include <algorithm>
#include <charconv>

#include "game/api/records/data/lives.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/data/story_state.h"
#include "game/api/records/guest.h"
#include "game/data/master/tables/songs.h"
#include "tools/server/game/endpoints.h"

namespace server {
FriendStatusType StatusOf(Player& player, int other) {
  const Friend* known = player.Find<Friend>(other);
  return known ? FriendStatusType(known->Status) : FriendStatusType::NotFriend;
}
bool IsFriend(Player& player, int other) {
  const FriendStatusType status = StatusOf(player, other);
  return status == FriendStatusType::IsFriend || status == FriendStatusType::IsFavorite;
}

int PlayerWith(const std::string& guestKey) {
  int id = 0;
  const char* end = guestKey.data() + guestKey.size();
  const auto [at, error] = std::from_chars(guestKey.data(), end, id);
  return error == std::errc() && at == end && id > 0 ? id : 0;
}

bool Player::OwnsCostume(int id) {
  return std::ranges::any_of(All<PlayerCharacter>(), [id](const PlayerCharacter& idol) {
    return std::ranges::count(idol.CostumeIdList, id) > 0;
  });
}
int Player::CenterCardNo() {
  const PlayerUnit* unit = Find<PlayerUnit>(info.FavoriteUnitNo);
  return unit && !unit->MainCardNoList.empty() ? unit->MainCardNoList[0] : 0;
}

PlayerPlayData PlayDataOf(Player& player) {
  PlayerPlayData data{.CardCollectionCount = int(player.All<CollectedCard>().size())};
  int* const clears[] = {&data.LiveClearEasy, &data.LiveClearNormal, &data.LiveClearHard, &data.LiveClearExpert};
  int* const combos[] = {&data.FullComboEasy, &data.FullComboNormal, &data.FullComboHard, &data.FullComboExpert};
  const Master& master = player.game.master;
  for (const PlayerLivePlay& best : player.All<PlayerLivePlay>()) {
    const auto* play = master.One<&MasterLivePlay::LivePlayId>(best.LivePlayId);
    const auto* target = master.One<&MasterLivePlayTarget::LivePlayId>(best.LivePlayId);
    if (!play || !target || play->Difficulty < 1 || play->Difficulty > 4) continue;
    *clears[play->Difficulty - 1] += best.StageClearCount > 0;
    *combos[play->Difficulty - 1] += best.MaxCombo >= target->ComboConditionS;
  }
  const auto isRead = [](const auto& story) { return story.State == StoryUtility::Read; };
  data.StoryReadCount = int(std::ranges::count_if(player.All<PlayerMainStory>(), isRead) +
                            std::ranges::count_if(player.All<PlayerCharacterStory>(), isRead) +
                            std::ranges::count_if(player.All<PlayerEventStory>(), isRead));
  return data;
}

// Neighbours log in every day.
static int64_t LastLoginOf(const Player& other) {
  if (!other.state.IsNeighbour) return other.state.LastLogin;
  return other.game.now - (int64_t(other.id) * 7919 + other.game.Today() * 104729) % (20 * 3600);
}

PlayerGuest GuestOf(Player& player, Player& other) {
  PlayerGuest guest{.GuestKey = std::to_string(other.id),
                    .Name = other.info.Name,
                    .Introduction = other.info.Introduction,
                    .Level = other.info.Level,
                    .TitleId = other.info.TitleId,
                    .Status = int(StatusOf(player, other.id)),
                    .FunCharacterId = other.info.CharacterId,
                    .LastLoginDate = LastLoginOf(other),
                    .PlayData = PlayDataOf(other)};
  if (const PlayerUnit* unit = other.Find<PlayerUnit>(other.info.FavoriteUnitNo)) {
    guest.UnitList.push_back(*unit);
    for (const int no : unit->MainCardNoList)
      if (const PlayerCard* card = other.Find<PlayerCard>(no)) guest.CardList.push_back(*card);
  }
  return guest;
}
PlayerGuestSummary SummaryOf(Player& player, Player& other) {
  PlayerGuestSummary guest{.GuestKey = std::to_string(other.id),
                           .Name = other.info.Name,
                           .Level = other.info.Level,
                           .TitleId = other.info.TitleId,
                           .Status = int(StatusOf(player, other.id)),
                           .LastLoginDate = LastLoginOf(other)};
  if (const PlayerCard* card = other.Find<PlayerCard>(other.CenterCardNo())) {
    guest.CenterCardId = card->CardId;
    guest.CenterCardLevel = card->Level;
    guest.CenterCardExp = card->Exp;
    guest.CenterCardSkillLevel = card->SkillLevel;
    guest.CenterCardLimitBreak = card->LimitBreak;
  }
  return guest;
}

// ---- guests of a live

std::vector<Player*> GuestsFor(Player& player) {
  constexpr size_t kMost = 20;
  Game& game = player.game;
  std::vector<Player*> guests;
  for (const Friend& known : player.All<Friend>())
    if (IsFriend(player, known.Player)) guests.push_back(&game.Get(known.Player));
  for (const Database::Row& row :
       game.file.Run("select owner from PlayerInfo where owner <> ? order by abs(Level - ?), owner limit 40",
                     {std::to_string(player.id), std::to_string(player.info.Level + 3)})) {
    Player* other = game.Find(std::stoi(row[0]));
    if (guests.size() < kMost && other && !IsFriend(player, other->id) && other->CenterCardNo())
      guests.push_back(other);
  }
  return guests;
}
static ResponseGuestSummaryList SummaryList(Player& player, const RequestGuestSummaryList&) {
  ResponseGuestSummaryList answer{.GuestSummaryList{std::in_place}};
  for (Player* guest : GuestsFor(player)) answer.GuestSummaryList->push_back(SummaryOf(player, *guest));
  return answer;
}
static ResponseGuestList List(Player& player, const RequestGuestList&) {
  ResponseGuestList answer{.GuestList{std::in_place}};
  for (Player* guest : GuestsFor(player)) answer.GuestList->push_back(GuestOf(player, *guest));
  return answer;
}
static ResponseGuestListLivePlay ListLivePlay(Player& player, const RequestGuestListLivePlay&) {
  return {.GuestList = List(player, {}).GuestList};
}

static const Endpoints endpoints(SummaryList, List, ListLivePlay);
}  // namespace server
