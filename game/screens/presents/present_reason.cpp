#include <charconv>

#include "game/api/records/data/kinds.h"
#include "game/data/config/game_const.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/events.h"
#include "game/data/master/queries/items.h"
#include "game/data/master/queries/login_bonuses.h"
#include "game/data/master/queries/songs.h"
#include "game/data/master/queries/stories.h"
#include "game/screens/missions/mission_utility.h"
#include "game/screens/presents/present_box.h"

namespace Live {
template <class... Values> static std::string Say(const char* message, const Values&... values) {
  return Format(TextOf(message), values...);
}
// The text for the row with this id, or nothing if there is none.
template <auto Key> static std::string With(int id, auto say) {
  const auto* const row = MasterDataDatabase::FetchOne<Key>(id);
  return row ? say(*row) : std::string();
}

static std::string OfMission(const char* kind, const MasterMission& mission, int drawnSong = 0) {
  return Say("WRD80001156", TextOf(kind), MissionUtility::GetMissionTitle(mission, drawnSong));
}
static std::string OfPerson(const char* message, int person) {
  return With<&MasterCharacter::CharacterId>(person, [=](auto& row) { return Say(message, row.Name()); });
}
static std::string OfStory(PresentReasonType reason, const MasterCharacterStory& story) {
  if (reason == PresentReasonType::CardStory)
    return With<&MasterCard::CardId>(story.TargetId, [](auto& card) { return Say("WRD80001166", card.CardName()); });
  return OfPerson(reason == PresentReasonType::CharacterStory ? "WRD80001167" : "WRD80001168", story.CharacterId1);
}
static std::string OfPair(const MasterFriendshipReward& reward) {
  return With<&MasterCharacter::CharacterId>(reward.CharacterId, [&](auto& one) {
    return With<&MasterCharacter::CharacterId>(
        reward.TargetCharacterId, [&](auto& other) { return Say("WRD80001169", one.Name(), other.Name()); });
  });
}
static std::string OfTarget(const MasterLivePlay& live) {
  return With<&MasterMusic::MusicId>(live.MusicId, [&](auto& song) {
    return Say("WRD80001164", song.Name(),
               TextOf(std::string(GameConst::GetDifficultyWrdId(DifficultyType(live.Difficulty)))));
  });
}
static std::string OfEvent(const char* message, int id) {
  return With<&MasterMarathonConfig::EventId>(id, [=](auto& event) { return Say(message, event.EventName()); });
}

std::string PresentReason(const Api::PlayerPresent& present) {
  using enum PresentReasonType;
  const auto reason = PresentReasonType(present.ReasonType);
  if (!present.WordId.empty()) return TextOf(present.WordId);
  const int id = present.ReasonId1;
  switch (reason) {
    case MissionOnly:
      return With<&MasterMissionOnly::MissionOnlyId>(id, [](auto& row) { return OfMission("WRD80001152", row); });
    case MissionDaily:
      return With<&MasterMissionDaily::MissionDailyId>(
          id, [&](auto& row) { return OfMission("WRD80001153", row, present.ReasonId2); });
    case MissionWeekly:
      return With<&MasterMissionWeekly::MissionWeeklyId>(id, [](auto& row) { return OfMission("WRD80001154", row); });
    case MissionEvent:
      return With<&MasterMissionEvent::MissionEventId>(id, [](auto& row) { return OfMission("WRD80001155", row); });
    case MainStory:
      return With<&MasterMainStory::MainStoryId>(id, [](auto& row) { return Say("WRD80001157", row.ChapterNum); });
    case Gacha:
      return With<&MasterGachaName::GachaId>(id, [](auto& row) { return Say("WRD80001158", row.GachaName()); });
    case Trade:
      return With<&MasterExchange::MasterExchangeId>(id, [](auto& row) {
        return Say("WRD80001159",
                   TextOf(std::string(GameConst::GetExchangeItemTypeWrdId(ItemType(row.ExchangeRewardType)))));
      });
    case LoginBonus:
      return With<&MasterLoginBonusDaily::LoginBonusDailyId>(
          id, [](auto& row) { return Say("WRD80001160", row.LbDaily(), row.DayCount); });
    case LoginBonusRookie:
      return With<&MasterLoginBonusRookie::LoginBonusRookieId>(
          id, [](auto& row) { return Say("WRD80001160", row.LbRookie(), row.DayCount); });
    case LoginBonusEvent:
      return With<&MasterLoginBonusEvent::LoginBonusEventId>(
          id, [](auto& row) { return Say("WRD80001160", row.LbEvent(), row.DayCount); });
    case LoginBonusComeback:
      return With<&MasterLoginBonusComeback::LoginBonusComebackId>(
          id, [](auto& row) { return Say("WRD80001160", row.LbComeback(), row.DayCount); });
    case FriendShip:
      return With<&MasterFriendshipReward::FriendshipRewardId>(
          id, [](auto& row) { return OfPerson("WRD80001161", row.CharacterId); });
    case FriendShipCoupling: return With<&MasterFriendshipReward::FriendshipRewardId>(id, OfPair);
    case CardStory:
    case CharacterStory:
    case CouplingStory:
      return With<&MasterCharacterStory::CharacterStoryId>(id, [=](auto& row) { return OfStory(reason, row); });
    case LivePlayTarget: return With<&MasterLivePlay::LivePlayId>(id, OfTarget);
    case MainStoryCount: return Say("WRD80001165", id);
    case StrengthenGreatSuccess: return TextOf("WRD80001162");
    case Live: return TextOf("WRD80001163");
    case GachaDiscountLot: return TextOf("WRD80001173");
    case EventPointTarget: return OfEvent("WRD80001170", id);
    case EventPointRanking: return OfEvent("WRD80001171", id);
    case EventScoreRanking: return OfEvent("WRD80001172", id);
    case EventStory: return OfEvent("WRD80001174", id);
    default: return "";
  }
}

Api::PlayerPresent ReceivedPresent(const Api::PlayerPresentLog& log) {
  Api::PlayerPresent present{.PresentId = log.PresentId,
                             .ItemType = log.ItemType,
                             .ItemId = log.ItemId,
                             .ItemCount = log.ItemCount,
                             .WordId = log.WordId,
                             .ReasonType = log.ReasonType,
                             .ReasonId = log.ReasonId,
                             .PresentTime = log.ReceiveTime};
  // The history has the id of the reason only as a text.
  std::from_chars(log.ReasonId.data(), log.ReasonId.data() + log.ReasonId.size(), present.ReasonId1);
  return present;
}
}  // namespace Live
