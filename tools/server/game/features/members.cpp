// The idols: costumes, friendship and notes.
#include "game/api/records/member.h"

#include "game/api/records/member_note.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/friendships.h"
#include "tools/server/game/home.h"

namespace server {
namespace {
struct Favourite {
  int Player = 0;
  int CharacterId = 0;
  FIELDS(Favourite, Player, CharacterId)
};
struct ReadNote {
  int MemberNoteId = 0;
  FIELDS(ReadNote, MemberNoteId)
};

const PlayerCharacter& IdolOf(Player& player, int characterId) {
  const PlayerCharacter* idol = player.Find<PlayerCharacter>(characterId);
  Check(idol, Error::CharacterUnknown);
  return *idol;
}
PlayerMemberRelationCharacter Relation(Player& player, int from, int to) {
  PlayerMemberRelationCharacter relation{.CharacterId = from, .TargetCharacterId = to};
  if (const auto* idol = player.Find<PlayerCharacterFriendship>(from))
    for (const PlayerMemberRelation& one : idol->FriendshipList)
      if (one.TargetCharacterId == to) {
        relation.Point = one.Point;
        relation.FriendshipLevel = one.FriendshipLevel;
        relation.UpdateTime = one.UpdateTime;
      }
  return relation;
}

// ---- friendship

ResponseMemberCharacter Character(Player& player, const RequestMemberCharacter& request) {
  IdolOf(player, request.CharacterId), IdolOf(player, request.TargetCharacterId);
  ResponseMemberCharacter answer{
      .CharacterRelationData = Relation(player, request.CharacterId, request.TargetCharacterId),
      .TargetCharacterRelationData = Relation(player, request.TargetCharacterId, request.CharacterId),
      .RelationRewardList{std::in_place}};
  for (const auto& relation : {*answer.CharacterRelationData, *answer.TargetCharacterRelationData})
    for (const auto* reward :
         player.game.master.All<&MasterFriendshipReward::CharacterId, &MasterFriendshipReward::TargetCharacterId>(
             relation.CharacterId, relation.TargetCharacterId))
      answer.RelationRewardList->push_back(
          {reward->FriendshipRewardId, relation.FriendshipLevel >= std::atoi(reward->Argument.c_str())});
  return answer;
}

ResponseMemberList List(Player& player, const RequestMemberList& request) {
  const Master& master = player.game.master;
  IdolOf(player, request.CharacterId);
  const auto teamOf = [&](int id) { return master.One<&MasterCharacter::CharacterId>(id)->TeamId; };
  std::vector<int> unit;
  if (const PlayerUnit* favourite = player.Find<PlayerUnit>(player.info.FavoriteUnitNo))
    for (const int no : favourite->MainCardNoList)
      if (const PlayerCard* card = player.Find<PlayerCard>(no))
        unit.push_back(master.One<&MasterCard::CardId>(card->CardId)->CharacterId);
  ResponseMemberList answer{.FriendlyMemberList{std::in_place}};
  for (const PlayerCharacter& idol : player.All<PlayerCharacter>()) {
    if (idol.CharacterId == request.CharacterId) continue;
    const PlayerMemberRelationCharacter relation = Relation(player, request.CharacterId, idol.CharacterId);
    answer.FriendlyMemberList->push_back({.CharacterId = request.CharacterId,
                                          .TargetCharacterId = idol.CharacterId,
                                          .Point = relation.Point,
                                          .FriendshipLevel = relation.FriendshipLevel,
                                          .UnitMember = std::ranges::count(unit, idol.CharacterId) > 0,
                                          .TeamMember = teamOf(idol.CharacterId) == teamOf(request.CharacterId),
                                          .UpdateTime = relation.UpdateTime});
  }
  std::ranges::stable_sort(*answer.FriendlyMemberList, std::greater(), &PlayerMemberCharacter::Point);
  return answer;
}

ResponseMemberFriendship Friendship(Player& player, const RequestMemberFriendship& request) {
  IdolOf(player, request.CharacterId);
  ResponseMemberFriendship answer{.CharacterRelationList{std::in_place}};
  for (const PlayerCharacter& idol : player.All<PlayerCharacter>())
    if (idol.CharacterId != request.CharacterId)
      answer.CharacterRelationList->push_back({Relation(player, request.CharacterId, idol.CharacterId),
                                               Relation(player, idol.CharacterId, request.CharacterId)});
  return answer;
}

ResponseMemberFun Fun(Player& player, const RequestMemberFun& request) {
  player.Change<Favourite>(1).CharacterId = IdolOf(player, request.CharacterId).CharacterId;
  return {.PlayerCharacterFun = PlayerMemberFun{request.CharacterId, 1}};
}

// ---- costumes

ResponseMemberCostume Costume(Player& player, const RequestMemberCostume& request) {
  return {.PlayerCharacterList{{IdolOf(player, request.CharacterId)}}};
}
ResponseMemberCloset Closet(Player& player, const RequestMemberCloset&) {
  return {.PlayerCostumeClosetList = player.All<PlayerCostumeList>().List()};
}
ResponseMemberWear Wear(Player& player, const RequestMemberWear& request) {
  const PlayerCharacter& idol = IdolOf(player, request.CharacterId);
  Check(std::ranges::count(idol.CostumeIdList, request.CostumeId), Error::CostumeNotOwned);
  if (idol.WearCostumeId != request.CostumeId) player.Did(Deed::CostumeChange);
  player.Change<PlayerCharacter>(request.CharacterId).WearCostumeId = request.CostumeId;
  return {};
}
ResponseMemberPresent Present(Player& player, const RequestMemberPresent& request) {
  const auto* costume = player.game.master.One<&MasterCostume::CostumeId>(request.CostumeId);
  Check(costume && (!costume->CostumeOnlyFlag || costume->CharacterId == request.CharacterId), Error::CostumeUnknown);
  Check(!std::ranges::count(IdolOf(player, request.CharacterId).CostumeIdList, request.CostumeId), Error::CostumeKnown);
  player.Take({ItemType::Costume, request.CostumeId, 1}, Error::CostumeNotOwned);
  player.Change<PlayerCharacter>(request.CharacterId).CostumeIdList.push_back(request.CostumeId);
  return {};
}
// Makes another copy of a costume that an idol owns.
ResponseMemberCostumeTrade CostumeTrade(Player& player, const RequestMemberCostumeTrade& request) {
  const auto* costume = player.game.master.One<&MasterCostume::CostumeId>(request.CostumeId);
  Check(costume && costume->GrantFlag, Error::CostumeUnknown);
  Check(player.OwnsCostume(request.CostumeId), Error::CostumeNotOwned);
  const Thing copy(ItemType::Costume, request.CostumeId, 1);
  Check(player.HasRoomFor(copy), Error::NoRoomForItem);
  player.Take({ItemType::CostumeCopy, request.CostumeTradeItemId, 1}, Error::ItemShort);
  player.Give(copy, PresentReasonType::CostumeCopy);
  return {};
}

// ---- notes

ResponseMemberNoteList NoteList(Player& player, const RequestMemberNoteList&) {
  ResponseMemberNoteList answer{.MemberNoteList{std::in_place}};
  for (const ReadNote& note : player.All<ReadNote>()) answer.MemberNoteList->push_back(note.MemberNoteId);
  return answer;
}
ResponseMemberNoteRead NoteRead(Player& player, const RequestMemberNoteRead& request) {
  for (const int id : request.MemberNoteIdList)
    if (player.game.master.One<&MasterMemberNote::MemberNoteId>(id) && !player.Find<ReadNote>(id))
      player.Change<ReadNote>(id);
  return {};
}

const AtLogin login([](Player& player, ResponseHomeLogin& answer) {
  const Favourite* favourite = player.Find<Favourite>(1);
  answer.PlayerCharacterFun = {favourite ? favourite->CharacterId : player.info.CharacterId, 1};
});
const Endpoints endpoints(Character, List, Friendship, Fun, Costume, Closet, Wear, Present, CostumeTrade, NoteList,
                          NoteRead);
}  // namespace
}  // namespace server
