#include "game/screens/story/main_story_screen.h"

#include <algorithm>

#include "game/data/master/master_data_database.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/story/story_detail_popup.h"
#include "game/screens/story/story_rewards.h"
#include "game/sound/sound_utility.h"
#include "game/story/script/script_manager.h"

namespace Live {
REGISTER(MainStoryScreen)

void MainStoryScreen::Awake() {
  map_->Tapped.Add(this, &MainStoryScreen::OnTap);
  chapters_->Passed.Add(miniScreen_.Get(), &MiniScreen::SetChapter);
  chapters_->Stopped.Add(this, [this](int chapter) {
    const Ref<StorySelectManager> manager = StorySelectManager::Instance();
    if (chapter == manager->CurrentChapterNum) return;
    manager->SetChapter(chapter);
    showing_.Stop();
    showing_ = StartTask(ShowChapter(0));
  });
  read_->Clicked.Add(this, [] {
    const Ref<StorySelectManager> manager = StorySelectManager::Instance();
    if (const CommonStoryData* const episode = manager->CurrentEpisode(); episode && episode->IsOpen())
      ReadStory(*episode);
  });
  voice_->Clicked.Add(this, [this] {
    Live::Choose<WithoutVoices>(!voice_->IsOn());
    ShowVoice();
  });
}
void MainStoryScreen::ShowVoice() {
  if (const auto* const episode = StorySelectManager::Instance()->CurrentEpisode())
    voice_->SetOn(StoryUtility::ReadsWithVoices(episode->storyCategory, episode->storyId));
  if (voice_->IsOn()) voiceText_->Say("WRD70060006");
  else voiceText_->Say("WRD70060035");
}

// After the first reading of an episode the map still shows the next one locked. It opens when the player has seen what
// the reading has earned.
Task MainStoryScreen::OnActiveBegin() {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  const int next = StorySelectManager::NextMainStoryId(), read = StorySelectManager::FocusMainStoryId();
  const bool isFirst = ScriptManager::Instance()->ScriptParam.FirstReadRewardFlag && read;
  opening_ = isFirst && StorySelectManager::GetState(next) == StoryUtility::New ? next : 0;
  Player().NewMainStoryIdHash.erase(opening_);  // so that no notice comes before the map tells it
  StorySelectManager::SetFocusMainStoryId(0);
  const std::vector<int> chapters = StorySelectManager::ChapterNums();
  const auto current = std::ranges::find(chapters, manager->CurrentChapterNum);
  chapters_->Activate(chapters, int(current - chapters.begin()));
  co_await ShowChapter(opening_);
}

Task MainStoryScreen::ShowChapter(int opening) {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  ImageUtility::LoadAsset(background_, ImageUtility::ImageType::Background, {manager->CurrentBackgroundNum()});
  co_await map_->CreateMainStoryLayout(manager->CurrentChapterNum, opening);
  Choose(manager->CurrentEpisodeId);
}

void MainStoryScreen::OnActivated() { StartTask(ShowProgress()); }
Task MainStoryScreen::ShowProgress() {
  co_await ShowMainStoryRewards();
  if (!opening_) co_return;
  map_->OpenNext();
  co_await Seconds(0.9f);
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  if (std::ranges::count(manager->CurrentEpisodeList, opening_, &CommonStoryData::storyId)) Choose(opening_);
  opening_ = 0;
}

void MainStoryScreen::OnTap(int mainStoryId) {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  const CommonStoryDataList& episodes = manager->CurrentEpisodeList;
  const auto episode = std::ranges::find(episodes, mainStoryId, &CommonStoryData::storyId);
  if (episode == episodes.end()) return;  // the map of another chapter is on its way
  Choose(mainStoryId);
  SoundUtility::PlaySe(SEConst::Pop);
  if (episode->IsOpen())
    StoryDetailPopup::Show(episodes, mainStoryId)->ClosedEvent.Add(this, &MainStoryScreen::ShowVoice);
}

void MainStoryScreen::Choose(int mainStoryId) {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  manager->CurrentEpisodeId = mainStoryId;
  map_->Select(mainStoryId);
  const CommonStoryData* const episode = manager->CurrentEpisode();
  read_->Object()->SetActive(episode && episode->IsOpen());
  condition_->SetActive(episode && !episode->IsOpen());
  ShowVoice();
  if (!episode) return;
  condition_->GetBelow<Text>(Search::All)->text = episode->isSoon ? "SOON" : episode->condition;
  const auto* const row = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(mainStoryId);
  if (episode->storyCategory == StoryCategory::Main) readText_->Say("WRD70060018", {Format("{0}", row->EpisodeNum)});
  else readText_->Say("WRD70060005");
}
}  // namespace Live
