// The dialogs of a touched story.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/screens/story/common_story_data.h"
#include "game/ui/effects/band.h"

namespace Live {
void OpenStory(const CommonStoryData& story);  // its page, or the condition that opens it

// "2 / 4": how many stories of a list are open.
void ShowReleased(const Ref<Text>& released, const Ref<Text>& all, const CommonStoryDataList& stories);

void ShowStoryKey(const Ref<VX::VX_ImageCustom>& picture);

// Opens a story of a past event with a key.
class StoryKeyPopup : public LIVE_PopupBase {
  FIELDS_OF(StoryKeyPopup, LIVE_PopupBase, keyItemImage_, storyImage_, shade_, lock_, lines_, question_, hasItemNum_,
            usedItemNum_, arrow_, use_)

 public:
  using LIVE_PopupBase::Open;
  // `unlocked` runs when the popup closes after it has opened the story.
  void Open(const CommonStoryData& story, std::function<void()> unlocked);

 private:
  void OnCloseBefore() override;
  Task Use(int storyId, int keyId);

  Ref<VX::VX_ImageCustom> keyItemImage_, storyImage_;
  Ref<Plate> shade_;
  Ref<Image> lock_;
  Ref<Ui::Band> lines_;  // from the key to the story
  Ref<Text> question_, hasItemNum_, usedItemNum_;
  Ref<GameObject> arrow_;
  Ref<Button> use_;
  bool isUnlocked_ = false;
  std::function<void()> unlocked_;
};
}  // namespace Live
