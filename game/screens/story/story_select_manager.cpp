/*
 * Chooses the chapter and episode that the story map shows, and leads from there into a story. The
 * focused episode is kept in the session and not in the manager, so it outlasts the scene:
 * PrepareStory writes it, and Awake and Refresh read it to return to the same place. The episode
 * list is a copy with the states of the moment it was built, so Refresh or SetChapter must run
 * again after a state has changed.
 */
#include "game/screens/story/story_select_manager.h"

#include <algorithm>

#include "game/app/flow/game_manager.h"
#include "game/data/master/queries/stories.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/screen_data.h"

namespace Live {
REGISTER(StorySelectManager)

static const std::vector<MasterMainStory>& AllEpisodes() { return MasterDataDatabase::FetchAll<MasterMainStory>(); }

void StorySelectManager::SetFocusMainStoryId(int mainStoryId) { Session<StoryData>().focusMainStoryId = mainStoryId; }
int StorySelectManager::FocusMainStoryId() { return Session<StoryData>().focusMainStoryId; }

void StorySelectManager::Awake() {
  InstantBehaviour::Awake();
  Refresh();
}

void StorySelectManager::Refresh() {
  // Without such a card the previous character stays.
  if (const MasterCard* const card = PlayerDataUtility::GetFavoriteUnitMainCardMaster())
    CurrentFavoriteCharacter = card->CharacterId;
  // A focus of 0 means none, and the next story is taken. An id without a record leads to chapter
  // 1, where SetChapter chooses.
  const int focus = FocusMainStoryId(), id = focus ? focus : NextMainStoryId();
  const auto* const episode = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(id);
  SetChapter(episode ? episode->ChapterNum : 1, id);
}

void StorySelectManager::SetChapter(int chapter, int mainStoryId) {
  CurrentChapterNum = chapter;
  // The list comes first, because CurrentEpisode searches it. A given episode of this chapter is
  // kept even when it is locked.
  CurrentEpisodeList = EpisodesOf(chapter);
  CurrentEpisodeId = mainStoryId;
  if (CurrentEpisode()) return;
  // From 0 the loop takes an open episode as long as the one it holds is not new. With 5 read, 6
  // new and 7 new it takes 5, then 6, and stays there; if the three are read, it ends with 7.
  CurrentEpisodeId = 0;
  for (const CommonStoryData& episode : CurrentEpisodeList)  // the first new one, or else the last open one
    if (episode.IsOpen() && (!CurrentEpisode() || !CurrentEpisode()->IsNew())) CurrentEpisodeId = episode.storyId;
  // Nothing is open, so the first locked one is chosen. An empty chapter keeps 0, and
  // CurrentEpisode then returns null.
  if (!CurrentEpisodeId && !CurrentEpisodeList.empty()) CurrentEpisodeId = CurrentEpisodeList.front().storyId;
}

// The pointer leads into CurrentEpisodeList and is no longer valid once SetChapter has replaced
// the list.
const CommonStoryData* StorySelectManager::CurrentEpisode() const {
  const auto found = std::ranges::find(CurrentEpisodeList, CurrentEpisodeId, &CommonStoryData::storyId);
  return found == CurrentEpisodeList.end() ? nullptr : &*found;
}
int StorySelectManager::CurrentBackgroundNum() const {
  constexpr int usual = 22;
  const auto* const first = MasterDataDatabase::FetchOne<&MasterMainStory::ChapterNum>(CurrentChapterNum);
  return first ? first->BgId : usual;
}
bool StorySelectManager::IsLock(int index) const {
  return index < 0 || index >= int(CurrentEpisodeList.size()) ||
         CurrentEpisodeList[size_t(index)].state == StoryUtility::Locked;
}
int StorySelectManager::GetUnlockLength() const {
  return int(std::ranges::count(CurrentEpisodeList, StoryUtility::Read, &CommonStoryData::state));
}
float StorySelectManager::GetUnlockRate() const {
  return CurrentEpisodeList.empty() ? 0 : float(GetUnlockLength()) / float(CurrentEpisodeList.size());
}

std::vector<int> StorySelectManager::ChapterNums() {
  std::vector<int> chapters;
  for (const MasterMainStory& story : AllEpisodes())
    if (!std::ranges::count(chapters, story.ChapterNum)) chapters.push_back(story.ChapterNum);
  return chapters;
}
CommonStoryDataList StorySelectManager::EpisodesOf(int chapter) {
  CommonStoryDataList episodes;
  for (const MasterMainStory& story : AllEpisodes())
    if (story.ChapterNum == chapter) episodes.push_back(CommonStoryData::Of(story));
  return episodes;
}
StoryUtility::State StorySelectManager::GetState(int mainStoryId) {
  const auto* const story = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(mainStoryId);
  return story ? CommonStoryData::Of(*story).state : StoryUtility::Locked;
}
int StorySelectManager::NextMainStoryId() {
  int next = 0, last = 0;
  for (const MasterMainStory& row : AllEpisodes()) {
    const CommonStoryData story = CommonStoryData::Of(row);
    // Later rows overwrite earlier ones, so with 5 and 8 unread the result is 8. SetChapter, in
    // contrast, takes the first new one.
    if (story.IsOpen() && story.storyCategory == StoryCategory::Main) (story.IsNew() ? next : last) = story.storyId;
  }
  return next ? next : last;
}

void PrepareStory(const CommonStoryData& story, const std::string& endSceneName) {
  // Stories of idols and events leave the focus of the map as it was.
  if (story.storyCategory == StoryCategory::Main || story.storyCategory == StoryCategory::Sub)
    StorySelectManager::SetFocusMainStoryId(story.storyId);
  // There is no map when the story is opened from another screen.
  if (const auto map = StorySelectManager::Instance()) map->IsInit = false;
  StoryUtility::PrepareAdventure(
      story.storyCategory, story.storyId,
      {.isVoice = story.isPlayableVoice && StoryUtility::ReadsWithVoices(story.storyCategory, story.storyId),
       .endSceneName = endSceneName,
       .toBeContinued = story.isToBeContinued});
}
void ReadStory(const CommonStoryData& story, const std::string& endSceneName) {
  PrepareStory(story, endSceneName);
  GameManager::Instance()->ChangeScene("AdventureScene");
}
}  // namespace Live
