#include "game/screens/story/story_detail_popup.h"

#include <algorithm>

#include "game/screens/story/story_select_manager.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(StoryDetailPopup)

Ref<StoryDetailPopup> StoryDetailPopup::Show(CommonStoryDataList stories, int storyId) {
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<StoryDetailPopup>("dialogs/story-plot");
  popup->Open(std::move(stories), storyId);
  return popup;
}

void StoryDetailPopup::OnAwake() {
  start_->Clicked.Add(this, &StoryDetailPopup::ExecuteReadStory);
  previous_->Clicked.Add(this, [this] { Turn(-1); });
  next_->Clicked.Add(this, [this] { Turn(1); });
  voice_->Clicked.Add(this, [this] { Choose<WithoutVoices>(!voice_->IsOn()); });
}

void StoryDetailPopup::Open(CommonStoryDataList stories, int storyId) {
  std::erase_if(stories, [](const CommonStoryData& story) { return !story.IsOpen(); });
  const auto found = std::ranges::find(stories, storyId, &CommonStoryData::storyId);
  if (!Assert(found != stories.end(), "the story {0} is not open", storyId)) return Object()->Destroy();
  current_ = size_t(found - stories.begin());
  stories_ = std::move(stories);
  for (size_t i = 0; stories_.size() > 1 && i < stories_.size(); ++i) {
    dots_.push_back(Copy(dot_, dot_->Object()->Parent()));
    dots_.back()->Object()->SetActive(true);
  }
  SetUpParts();
  if (const auto map = StorySelectManager::Instance()) map->StoryPlotPopup = Object();
  Open();
}

// All pages stand a step aside for a moment, where the eye has just seen them.
void StoryDetailPopup::Turn(int way) {
  if (CurrentState() != PopupState::Active || !slide_.IsOver()) return;
  current_ = size_t(int(current_) + way);
  SetUpParts();
  const Ref<GameObject> window = start_->Object()->Parent();
  const float place = window->localPosition.x, step = after_->localPosition.x;
  window->localPosition.x += float(way) * step;
  slide_ = Animate(this, window->localPosition.x, place, 0.28f, Ease::OutCubic);
}

void StoryDetailPopup::SetUpParts() {
  const CommonStoryData& story = stories_[current_];
  ImageUtility::LoadAsset(storyImage_, story.storyImageType, {story.storyId});
  episodeNum_->SetActive(!story.number.empty());
  episodeNum_->GetBelow<Text>(Search::All)->text = story.number;
  storyTitle_->text = story.title;
  storySummary_->text = story.summary;
  voice_->Object()->SetActive(story.isPlayableVoice);
  voice_->SetOn(StoryUtility::ReadsWithVoices(story.storyCategory, story.storyId));
  noVoice_->SetActive(!story.isPlayableVoice);
  voiceSize_->Object()->SetActive(story.isPlayableVoice);
  voiceSize_->text = TextOf("WRD80000617") + StoryUtility::GetVoiceFileSize(story.storyCategory, story.storyId);

  const auto showNeighbour = [&](const Ref<GameObject>& page, const Ref<VX::VX_ImageCustom>& image,
                                 const Ref<Button>& button, size_t index) {
    const bool isThere = index < stories_.size();
    page->SetActive(isThere);
    button->Object()->Parent()->SetActive(isThere);
    if (isThere) ImageUtility::LoadAsset(image, stories_[index].storyImageType, {stories_[index].storyId});
  };
  showNeighbour(before_, beforeImage_, previous_, current_ - 1);
  showNeighbour(after_, afterImage_, next_, current_ + 1);
  for (size_t i = 0; i < dots_.size(); ++i) {
    dots_[i]->color = FindColor(i == current_ ? "ink" : "off");
    dots_[i]->Object()->size.x = i == current_ ? 20 : 10;
  }
}

void StoryDetailPopup::ExecuteReadStory() {
  if (CurrentState() != PopupState::Active) return;
  ReadStory(stories_[current_]);
}
}  // namespace Live
