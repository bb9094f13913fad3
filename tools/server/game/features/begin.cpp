// What every player has from the start, and everything that is unlocked later.
#include "game/api/records/data/characters.h"
#include "game/api/records/data/lives.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/data/story_state.h"
#include "game/data/master/queries/stories.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/common.h"
#include "game/data/master/tables/friendships.h"
#include "game/data/master/tables/items.h"
#include "game/data/master/tables/materials.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/stories.h"
#include "tools/server/game/game.h"

namespace server {
static std::string TextOf(const Master& master, std::string_view setting) {
  const auto* row = master.One<&MasterCommon::CommonKey>(setting);
  return row ? row->CommonValue : "";
}

void Game::Complete(Player& player) {
  constexpr int kUnits = 10;
  constexpr size_t kMain = 5, kSub = 10;
  PlayerInfo& info = player.info;
  const bool hasCards = player.All<PlayerCard>().size() > 0;
  if (!player.state.RegisterTime) {
    player.state.RegisterTime = now;
    if (hasCards) {                                                          // he is not new
      player.state.LastCardNo = player.state.LastPresentNo = int(now / 60);  // above all that he has ever had
      player.state.TutorialStep = 100;
    }
  }
  if (!info.Level) {
    info.Name = TextOf(master, "player_name_tw");
    info.Introduction = TextOf(master, "player_information_tx");
    info.Level = info.TitleId = info.FavoriteUnitNo = info.LastUseUnitNo = 1;
    info.CardBoxSize = master.Setting("card_possession_min");
    info.Stamina = info.MaxStamina = master.One<&MasterPlayerLevel::PlayerLevel>(1)->MaxStaminaNum;
    info.StaminaRecoverTime = now;
    player.Give({ItemType::Title, 1, 1});
    player.Give({ItemType::PaidMoneyFree, 1, 460});
    player.Give({ItemType::PaidMoney, 1, 40});  // for the first two discounted scouts
    player.Give({ItemType::GachaTicket, 12000001, 5});
    if (const auto* lesson = master.One<&MasterStrengthenItem::StrengthenItemRarity>(int(RarityType::N)))
      player.Give({ItemType::Strengthen, lesson->StrengthenItemId, 10});  // for a first card's first levels
  }

  for (const MasterCharacter& idol : master.All<MasterCharacter>()) {
    if (player.Find<PlayerCharacter>(idol.CharacterId)) continue;
    PlayerCharacter& own = player.Change<PlayerCharacter>(idol.CharacterId);
    own.WearCostumeId = idol.DefaultCostumeId;
    own.CostumeIdList = {idol.DefaultCostumeId};
    for (const CollectedCard& known : player.All<CollectedCard>())
      if (const auto* card = master.One<&MasterCard::CardId>(known.CardId)) player.AddCostume(*card);
  }
  for (const MasterFriendshipDefault& pair : master.All<MasterFriendshipDefault>()) {
    const auto* known = player.Find<PlayerCharacterFriendship>(pair.CharacterId);
    if (known &&
        std::ranges::count(known->FriendshipList, pair.TargetCharacterId, &PlayerMemberRelation::TargetCharacterId))
      continue;
    const auto* level = master.One<&MasterFriendshipLevel::FriendshipLevel>(pair.FriendshipDefaultNum);
    player.Change<PlayerCharacterFriendship>(pair.CharacterId)
        .FriendshipList.push_back({.TargetCharacterId = pair.TargetCharacterId,
                                   .Point = level ? level->TotalPoint : 0,
                                   .FriendshipLevel = pair.FriendshipDefaultNum,
                                   .UpdateTime = now});
  }
  if (!hasCards)
    for (size_t place = 1; place <= kMain; ++place)
      player.Give({ItemType::Card, master.Setting(Format("player_initial_card_id{0}", place)), 1});
  const bool hasUnit = hasCards && player.Find<PlayerUnit>(1);
  for (int no = 1; no <= kUnits; ++no) {
    const PlayerUnit* known = player.Find<PlayerUnit>(no);
    if (known && known->MainCardNoList.size() == kMain && known->CostumeIdList.size() == kMain &&
        known->SubCardNoList.size() == kSub)
      continue;
    PlayerUnit& unit = player.Change<PlayerUnit>(no);
    unit.MainCardNoList.resize(kMain);
    unit.CostumeIdList.resize(kMain);
    unit.SubCardNoList.resize(kSub);
  }
  if (!hasUnit) {  // a card of each idol
    PlayerUnit& first = player.Change<PlayerUnit>(1);
    std::vector<int> idols;
    for (const PlayerCard& card : player.All<PlayerCard>()) {
      const MasterCard& kind = *master.One<&MasterCard::CardId>(card.CardId);
      if (idols.size() == kMain || std::ranges::count(idols, kind.CharacterId)) continue;
      first.MainCardNoList[idols.size()] = card.CardNo;
      first.CostumeIdList[idols.size()] = kind.CostumeId;
      idols.push_back(kind.CharacterId);
    }
  }
  if (!info.CardId) {
    info.CardId = (*player.All<PlayerCard>().begin()).CardId;
    info.CharacterId = master.One<&MasterCard::CardId>(info.CardId)->CharacterId;
  }
  player.Unlock();
}

// ---- unlocking

static bool IsMet(Player& player, int unlockId) {
  const auto* row = player.game.master.One<&MasterStoryUnlockCondition::UnlockId>(unlockId);
  if (!row) return true;
  switch (UnlockType(row->UnlockType)) {
    case UnlockType::StoryRead: {
      const auto* story = player.Find<PlayerMainStory>(row->TargetId1);
      return story && story->State == StoryUtility::Read;
    }
    case UnlockType::FriendshipLevel: {
      const auto* idol = player.Find<PlayerCharacterFriendship>(row->TargetId1);
      return idol && std::ranges::any_of(idol->FriendshipList, [&](auto& one) {  // with this friend, or with anyone
               return (!row->TargetId2 || one.TargetCharacterId == row->TargetId2) &&
                      one.FriendshipLevel >= row->TargetValue;
             });
    }
    case UnlockType::Card: return player.Find<CollectedCard>(row->TargetId1);
    default: return row->UnlockType == int(UnlockType::Always);
  }
}

template <class Story> static void Release(Player& player, int id, bool isMet) {
  const Story* known = player.Find<Story>(id);
  if (isMet && (!known || !known->State)) player.Change<Story>(id).State = StoryUtility::New;
}
void Player::UnlockPersonalStories() {
  for (const MasterCharacterStory& story : game.master.All<MasterCharacterStory>())
    Release<PlayerCharacterStory>(*this, story.CharacterStoryId,
                                  story.ReleaseTime <= game.now && IsMet(*this, story.TargetArgument));
}
void Player::UnlockMainStories() {
  for (const MasterMainStory& story : game.master.All<MasterMainStory>())
    Release<PlayerMainStory>(*this, story.MainStoryId,
                             story.ReleaseTime <= game.now && IsMet(*this, story.UnlockCondition1) &&
                                 (!story.UnlockCondition2 || IsMet(*this, story.UnlockCondition2)));
}
void Player::UnlockSongs() {
  for (const MasterMusic& song : game.master.All<MasterMusic>()) {
    if (!game.IsOn(song)) continue;
    for (const MasterLivePlay* play : game.master.All<&MasterLivePlay::MusicId>(song.MusicId)) {
      // The tutorial is played on the device. Here its chart would be a live without a cost, but with gifts.
      if (play->Difficulty == int(DifficultyType::Tutorial)) All<PlayerLivePlay>().Remove(play->LivePlayId);
      else if (!Find<PlayerLivePlay>(play->LivePlayId) && IsMet(*this, song.UnlockCondition))
        Change<PlayerLivePlay>(play->LivePlayId).NewFlag = 1;
    }
  }
}
void Player::Unlock() {
  UnlockMainStories();
  UnlockPersonalStories();
  UnlockSongs();
}
}  // namespace server
