/*
 * Shows the rewards that a story has left behind, one popup after another. Main and side stories
 * leave theirs in the script parameter, idol and event stories in the player's data. Both public
 * tasks take the marks out of that shared state before the first popup opens, so a second call
 * finds nothing to show. The popups are awaited in turn, and the task ends after the last one has
 * closed.
 */
#include "game/screens/story/story_rewards.h"

#include "game/app/flow/popups/songs/release_music_popup.h"
#include "game/app/flow/popups/story_bonus_popup.h"
#include "game/data/master/master_data_database.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/live_choices.h"
#include "game/data/session/player_data.h"
#include "game/data/settings/local_data_manager.h"
#include "game/screens/story/common_story_data.h"
#include "game/screens/story/story_select_manager.h"
#include "game/story/script/script_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
static Task ShowGift(ItemDataSimple item, std::string title, std::string reason,
                     std::string dialog = "dialogs/story-reward") {
  // The answer is attached before Open, so a popup that closes at once still resumes this task.
  Answer<> closed;
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<CommonStoryBonusPopup>(dialog);
  popup->ClosedEvent.Add(&closed, closed);
  popup->Open(item, title, reason);
  co_await closed;
}

static Task ShowSongs(std::vector<int> songs) {
  std::vector<MasterLivePlay> lives;
  // A song can have several lives, and the popup's list is built from these.
  for (const int song : songs)
    for (const MasterLivePlay* live : MasterDataDatabase::FetchAll<&MasterLivePlay::MusicId>(song))
      lives.push_back(*live);
  const auto news = MusicDataUtility::CreateMusicSelectDataList(MusicDataUtility::CreateMusicPlayerDataList(lives));
  // Leaving here also matters for ids.front() below, which needs at least one live.
  if (news.empty()) co_return;
  std::vector<int> ids;
  for (const MasterLivePlay& live : lives) ids.push_back(live.LivePlayId);
  LocalDataManager::Instance()->localData.musicReleaseData.AddBrowsedData(ids);
  LocalDataManager::Instance()->Save();
  LeadToSong(ids.front());  // the player will look for it
  Answer<> closed;
  // One entry in the music list gets the dialog of a single song, two or more get the other. The
  // lives are not what is counted.
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<ReleaseMusicPopup>(news.size() == 1 ? "dialogs/story-song"
                                                                                                 : "dialogs/new-song");
  popup->ClosedEvent.Add(&closed, closed);
  popup->Open(news);
  co_await closed;
}

// For the episode, for its chapter, and the songs that it has opened.
Task ShowMainStoryRewards() {
  ScriptParam& param = ScriptManager::Instance()->ScriptParam;
  if (param.ScriptType != ScriptType::MainStory && param.ScriptType != ScriptType::SubStory) co_return;
  const auto* const story = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(param.StoryId);
  if (!story) co_return;
  // The four marks are taken together before the first wait, so whatever runs while a popup is
  // open finds them cleared. An unknown story returns earlier and leaves them.
  const int first = std::exchange(param.FirstReadRewardFlag, 0);
  const int chapter = std::exchange(param.ChapterReadRewardNo, 0);
  const int chapterCount = std::exchange(param.ChapterReadRewardCount, 0);
  const std::vector<int> songs = std::exchange(param.UnlockMusicIdList, {});
  if (first)
    co_await ShowGift({ItemType(story->RewardType), story->RewardId, story->RewardCount}, TextOf("WRD70060025"),
                      story->Header() + "「" + story->Title() + "」");
  // The chapter mark only tells that there is a reward. The amount is chapterCount, and the
  // chapter's number and episodes come from the story.
  if (chapter)
    co_await ShowGift(
        {ItemType::PaidMoneyFree, 1, chapterCount}, TextOf("WRD70060026"),
        Format(TextOf("WRD70060027"), story->ChapterNum, StorySelectManager::EpisodesOf(story->ChapterNum).size()),
        "dialogs/story-chapter");
  if (!songs.empty()) co_await ShowSongs(songs);
}

Task ShowFirstReadBonus(StoryCategory category) {
  auto& bonus = Player().StoryFirstReadBonusInfo;
  if (!bonus || bonus->storyCategory != category) co_return;
  // `bonus` refers to the player's own data, so the id is copied before reset empties it. A bonus
  // of another category stays there for a later call.
  const int id = bonus->storyId;
  bonus.reset();
  ItemDataSimple item;
  // Generic, because the two tables have different record types with the same reward fields.
  const auto take = [&](const auto* story) {
    if (story) item = {ItemType(story->RewardType), 1, story->RewardCount};
  };
  if (category == StoryCategory::Event) take(MasterDataDatabase::FetchOne<&MasterEventStory::EventStoryId>(id));
  else take(MasterDataDatabase::FetchOne<&MasterCharacterStory::CharacterStoryId>(id));
  // A reward of 0 shows no popup, though the bonus has been taken.
  if (item.itemCount)
    co_await ShowGift(item, TextOf("WRD70060025"),
                      "「" + CommonStoryData::CreateByStoryCategory(category, id).title + "」");
}
}  // namespace Live
