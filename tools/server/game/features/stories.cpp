// Finished stories, and the words that the player has learned from them.
#include "game/api/records/story.h"

#include "game/api/records/data/lives.h"
#include "game/api/records/data/story_state.h"
#include "game/api/records/tips.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/stories.h"
#include "game/data/master/tables/tips.h"
#include "tools/server/game/endpoints.h"
#include "tools/server/game/features/lives.h"

namespace server {
namespace {
using enum StoryUtility::State;

struct KnownTip {
  int TipsId = 0;
  FIELDS(KnownTip, TipsId)
};

void Learn(Player& player, const std::vector<int>& tips) {
  for (const int id : tips)
    if (player.game.master.One<&MasterTips::TipsId>(id) && !player.Find<KnownTip>(id)) player.Change<KnownTip>(id);
  player.Did(Deed::CollectWords, int(player.All<KnownTip>().size()));
}

// True: it was read for the first time.
template <class Story> bool MarkRead(Player& player, int id) {
  const Story* story = player.Find<Story>(id);
  Check(story && story->State != Locked, Error::StoryLocked);
  if (story->State == Read) return false;
  player.Change<Story>(id).State = Read;
  return true;
}
int CountRead(const auto& stories) {
  return int(std::ranges::count_if(stories, [](const auto& story) { return story.State == Read; }));
}

// The reward for a whole chapter belongs to whoever has just read its last unread episode.
bool IsChapterRead(Player& player, int chapter) {
  return std::ranges::all_of(player.game.master.All<&MasterMainStory::ChapterNum>(chapter), [&](const auto* row) {
    const auto* story = player.Find<PlayerMainStory>(row->MainStoryId);
    return story && story->State == Read;
  });
}

std::set<int> OpenSongs(Player& player) {
  std::set<int> songs;
  for (const PlayerLivePlay& best : player.All<PlayerLivePlay>())
    songs.insert(player.game.master.One<&MasterLivePlay::LivePlayId>(best.LivePlayId)->MusicId);
  return songs;
}

ResponseStoryReadMain ReadMain(Player& player, const RequestStoryReadMain& request) {
  const Master& master = player.game.master;
  const auto* row = master.One<&MasterMainStory::MainStoryId>(request.ReadMainStoryId);
  Check(row, Error::StoryUnknown);
  ResponseStoryReadMain answer{.UnlockMusicIdList{std::in_place}};
  const std::set<int> before = OpenSongs(player);
  const bool isFirst = MarkRead<PlayerMainStory>(player, row->MainStoryId);
  if (isFirst && row->RewardCount) {
    answer.FirstReadRewardFlag = 1;
    answer.FirstReadRewardCount = row->RewardCount;
    player.Send({row->RewardType, row->RewardId, row->RewardCount}, PresentReasonType::MainStory, row->MainStoryId);
  }
  if (isFirst && IsChapterRead(player, row->ChapterNum)) {
    constexpr int stones = 100;
    answer.ChapterReadRewardNo = row->ChapterNum;
    answer.ChapterReadRewardCount = stones;
    player.Send({ItemType::PaidMoneyFree, 1, stones}, PresentReasonType::MainStoryCount,
                int(master.All<&MasterMainStory::ChapterNum>(row->ChapterNum).size()));
  }
  player.UnlockMainStories();
  player.UnlockSongs();
  std::ranges::set_difference(OpenSongs(player), before, std::back_inserter(*answer.UnlockMusicIdList));
  std::vector<PlayerMainStory> episodes = player.All<PlayerMainStory>().List();
  std::erase_if(episodes, [&](const PlayerMainStory& story) {  // side stories do not count
    const auto* read = master.One<&MasterMainStory::MainStoryId>(story.MainStoryId);
    return !read || read->EpisodeType != 0;
  });
  player.Did(Deed::ReadMainStory, CountRead(episodes));
  Learn(player, request.ReadTipsIdList);
  return answer;
}

ResponseStoryReadCharacter ReadCharacter(Player& player, const RequestStoryReadCharacter& request) {
  const auto* row = player.game.master.One<&MasterCharacterStory::CharacterStoryId>(request.ReadCharacterStoryId);
  Check(row, Error::StoryUnknown);
  ResponseStoryReadCharacter answer;
  if (MarkRead<PlayerCharacterStory>(player, row->CharacterStoryId) && row->RewardCount) {
    answer.FirstReadRewardFlag = 1;
    const PresentReasonType reason = row->TargetId       ? PresentReasonType::CardStory
                                     : row->CharacterId2 ? PresentReasonType::CouplingStory
                                                         : PresentReasonType::CharacterStory;
    player.Send({row->RewardType, 1, row->RewardCount}, reason, row->CharacterStoryId);
  }
  player.UnlockPersonalStories();
  const int idol = row->CharacterId1;
  int hers = 0, all = 0;  // stories of two do not count
  for (const PlayerCharacterStory& story : player.All<PlayerCharacterStory>()) {
    const auto* read = player.game.master.One<&MasterCharacterStory::CharacterStoryId>(story.CharacterStoryId);
    if (story.State != Read || !read || read->CharacterId2) continue;
    ++all;
    hers += read->CharacterId1 == idol;
  }
  player.Did(Deed::ReadCharacterStory, all);
  player.Did(Deed::ReadCharacterStory, hers, idol);
  Learn(player, request.ReadTipsIdList);
  return answer;
}

ResponseStoryReadEvent ReadEvent(Player& player, const RequestStoryReadEvent& request) {
  // Several festivals share a story. The reward has the id of the current one, if it is among them.
  const auto rows = player.game.master.All<&MasterEventStory::EventStoryId>(request.ReadEventStoryId);
  Check(!rows.empty(), Error::StoryUnknown);
  const auto isOn = [&](const MasterEventStory* row) {
    const auto* event = player.game.master.One<&MasterMarathonConfig::EventId>(row->EventId);
    return event && event->StartTime <= player.game.now && player.game.now < event->ResultEndTime;
  };
  const auto now = std::ranges::find_if(rows, isOn);
  const MasterEventStory& row = now == rows.end() ? *rows.front() : **now;
  ResponseStoryReadEvent answer;
  if (MarkRead<PlayerEventStory>(player, row.EventStoryId) && row.RewardCount) {
    answer.FirstReadRewardFlag = 1;
    player.Send({row.RewardType, 1, row.RewardCount}, PresentReasonType::EventStory, row.EventId);
  }
  if (now != rows.end()) UnlockFestivalStory(player, row.EventId);
  player.Did(Deed::ReadEventStory, 1, row.EventStoryId);
  Learn(player, request.ReadTipsIdList);
  return answer;
}

// A key unlocks the story of a festival that the player has missed.
ResponseStoryItemUnlock ItemUnlock(Player& player, const RequestStoryItemUnlock& request) {
  Check(player.game.master.One<&MasterEventStory::EventStoryId>(request.EventStoryId), Error::StoryUnknown);
  const PlayerEventStory* known = player.Find<PlayerEventStory>(request.EventStoryId);
  Check(!known || known->State == Locked, Error::StoryOpen);
  player.Take({ItemType::StoryRelease, request.ItemId, 1}, Error::StoryKeyShort);
  player.Change<PlayerEventStory>(request.EventStoryId).State = New;
  return {};
}

// ---- tips

ResponseTipsList TipsList(Player& player, const RequestTipsList&) {
  ResponseTipsList answer{.PlayerTipsIdList{std::in_place}};
  for (const KnownTip& tip : player.All<KnownTip>()) answer.PlayerTipsIdList->push_back(tip.TipsId);
  return answer;
}
ResponseTipsStatus TipsStatus(Player& player, const RequestTipsStatus&) {
  ResponseTipsStatus answer;
  std::map<int, int> known;  // explanations of each word
  for (const KnownTip& tip : player.All<KnownTip>()) {
    ++answer.PlayerTipsCount;
    const auto* row = player.game.master.One<&MasterTips::TipsId>(tip.TipsId);
    if (row && ++known[row->TipsType] == row->TipsWordCount) ++answer.PlayerCompleteTipsCount;
  }
  return answer;
}

const Endpoints endpoints(ReadMain, ReadCharacter, ReadEvent, ItemUnlock, TipsList, TipsStatus);
}  // namespace
}  // namespace server
