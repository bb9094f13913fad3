#include "game/screens/story/main_story_screen.h"

#include <algorithm>

#include "game/data/master/master_data_database.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/screens/story/story_detail_popup.h"
#include "game/screens/story/story_rewards.h"
#include "game/sound/sound_utility.h"
#include "game/story/script/script_manager.h"

namespace Live {
REGISTER(ChapterSelectCell)
REGISTER(MainStoryScreen)

void ChapterSelectCell::Show(int chapter, const StorySelectManager& manager) {
  const bool isShown = chapter == manager.CurrentChapterNum;
  shown_->SetActive(isShown);
  other_->SetActive(!isShown);
  Object()->size.x = (isShown ? shown_ : other_)->size.x;
  button->isTouchable = !isShown;
  if (isShown) {
    ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::ms_cp, {chapter});
    name_->Say("WRD70060015", {Format("{0}", chapter)});
    read_->Say("WRD70060034",
               {Format("{0}", manager.GetUnlockLength()), Format("{0}", manager.CurrentEpisodeList.size())});
    return;
  }
  number_->text = Format("{0}", chapter);
  new_->SetActive(std::ranges::any_of(StorySelectManager::EpisodesOf(chapter), &CommonStoryData::IsNew));
}

void MainStoryScreen::Awake() {
  map_->Tapped.Add(this, &MainStoryScreen::OnTap);
  read_->Clicked.Add(this, [] {
    const Ref<StorySelectManager> manager = StorySelectManager::Instance();
    if (const CommonStoryData* const episode = manager->CurrentEpisode(); episode && episode->IsOpen())
      ReadStory(*episode, manager->IsVoiceFlag);
  });
  voice_->Changed.Add(this, [this](bool isOn) {
    StorySelectManager::Instance()->IsVoiceFlag = isOn;
    if (isOn) voiceText_->Say("WRD70060006");
    else voiceText_->Say("WRD70060035");
  });
}

// After the first reading of an episode the map still shows the next one locked. It opens when the player has seen what
// the reading has earned.
Task MainStoryScreen::OnActiveBegin() {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  const int next = StorySelectManager::NextMainStoryId(), read = StorySelectManager::FocusMainStoryId();
  const bool isFirst = ScriptManager::Instance()->ScriptParam.FirstReadRewardFlag && read;
  opening_ = isFirst && StorySelectManager::GetState(next) == StoryUtility::New ? next : 0;
  StorySelectManager::SetFocusMainStoryId(0);
  ImageUtility::LoadAsset(character_, ImageUtility::ImageType::sd_l, {manager->CurrentFavoriteCharacter, 0});
  for (const int chapter : StorySelectManager::ChapterNums()) {
    cells_.push_back(Copy(chapter_, chapters_));
    cells_.back()->Object()->SetActive(true);
    cells_.back()->button->Clicked.Add(this, [this, chapter] {
      StorySelectManager::Instance()->SetChapter(chapter);
      showing_.Stop();
      showing_ = StartTask(ShowChapter(0));
    });
  }
  co_await ShowChapter(opening_);
}

Task MainStoryScreen::ShowChapter(int opening) {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  const int chapter = manager->CurrentChapterNum;
  ShowChapters();
  Answer<std::string> path;
  VX::VX_ResourceManager::Instance()->Download(MainStoryButtonGenerator::LayoutFile(chapter), this, path);
  const auto layout = ResourceManagerLogic::GetTextFileStr(co_await path);
  const auto* const first = MasterDataDatabase::FetchOne<&MasterMainStory::ChapterNum>(chapter);
  if (first) ImageUtility::LoadAsset(background_, ImageUtility::ImageType::Background, {first->BgId});
  const std::vector<int> chapters = StorySelectManager::ChapterNums();
  map_->CreateMainStoryLayout(layout.value_or(""), manager->CurrentEpisodeList, opening,
                              chapters.empty() || chapter == chapters.back());
  Choose(manager->CurrentEpisodeId);
}
void MainStoryScreen::ShowChapters() {
  const std::vector<int> chapters = StorySelectManager::ChapterNums();
  for (size_t i = 0; i < cells_.size(); ++i) cells_[i]->Show(chapters[i], *StorySelectManager::Instance());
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
  if (episode->IsOpen()) StoryDetailPopup::Show(episodes, mainStoryId, manager->IsVoiceFlag);
}

void MainStoryScreen::Choose(int mainStoryId) {
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  manager->CurrentEpisodeId = mainStoryId;
  map_->Select(mainStoryId);
  const CommonStoryData* const episode = manager->CurrentEpisode();
  read_->Object()->SetActive(episode && episode->IsOpen());
  condition_->SetActive(episode && !episode->IsOpen());
  if (!episode) return;
  condition_->GetBelow<Text>(Search::All)->text = episode->isSoon ? "SOON" : episode->condition;
  const auto* const row = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(mainStoryId);
  if (episode->storyCategory == StoryCategory::Main) readText_->Say("WRD70060018", {Format("{0}", row->EpisodeNum)});
  else readText_->Say("WRD70060005");
}
}  // namespace Live
