#include "game/screens/story/chapter_select.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/screens/story/story_select_manager.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(ChapterSelectScrollCell)
REGISTER(ChapterSelectScrollView)
REGISTER(MiniScreen)

void ChapterSelectScrollView::Awake() {
  NormalTapAction.Add(this, [this](const Ref<ChapterSelectScrollCell>& cell) {
    SoundUtility::PlaySe(SEConst::Toggle);
    StartEasingFitToCellIndex(cell->Index);
  });
}
void ChapterSelectScrollView::SetTheContents(ChapterSelectScrollCell& cell, int, const int& chapter) {
  cell.number->text = Format("{0}", chapter);
  cell.news->SetActive(std::ranges::any_of(StorySelectManager::EpisodesOf(chapter), &CommonStoryData::IsNew));
}

void MiniScreen::SetChapter(int chapter) {
  const CommonStoryDataList episodes = StorySelectManager::EpisodesOf(chapter);
  const auto done = std::ranges::count(episodes, StoryUtility::Read, &CommonStoryData::state);
  ImageUtility::LoadAsset(picture, ImageUtility::ImageType::ms_cp, {chapter});
  name->Say("WRD70060015", {Format("{0}", chapter)});
  read->Say("WRD70060034", {Format("{0}", done), Format("{0}", episodes.size())});
}

ACTION(LIVE_ChapterSelectScrollCellGetValue, OwnerObject cellObject, int& index) {
  index = cellObject.Get<ChapterSelectScrollCell>()->Index;
}
}  // namespace Live
