// What a story is about, with the button that begins it. The other open stories of its chapter look in from both sides.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/screens/story/common_story_data.h"

namespace Live {
class StoryDetailPopup : public LIVE_PopupBase {
  FIELDS_OF(StoryDetailPopup, LIVE_PopupBase, storyImage_, episodeNum_, storyTitle_, storySummary_, voiceSize_, voice_,
            noVoice_, start_, before_, after_, beforeImage_, afterImage_, previous_, next_, dot_)

 public:
  static Ref<StoryDetailPopup> Show(CommonStoryDataList stories, int storyId);  // opens one
  using LIVE_PopupBase::Open;
  void Open(CommonStoryDataList stories, int storyId);
  void ExecuteReadStory();

 protected:
  void OnAwake() override;

 private:
  void Turn(int way);
  void SetUpParts();

  Ref<VX::VX_ImageCustom> storyImage_;
  Ref<GameObject> episodeNum_;  // holds the text
  Ref<Text> storyTitle_, storySummary_, voiceSize_;
  Ref<Toggle> voice_;
  Ref<GameObject> noVoice_;
  Ref<Button> start_;
  Ref<GameObject> before_, after_;
  Ref<VX::VX_ImageCustom> beforeImage_, afterImage_;
  Ref<Button> previous_, next_;
  Ref<Plate> dot_;  // the model of the marks that count the stories

  CommonStoryDataList stories_;
  size_t current_ = 0;
  std::vector<Ref<Plate>> dots_;
  Tween slide_;
};
}  // namespace Live
