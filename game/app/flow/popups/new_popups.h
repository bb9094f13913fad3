// One new member or one new story, with picture and name.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/session/player_data.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CheckNewMemberPopup : public LIVE_PopupBase {
  FIELDS_OF(CheckNewMemberPopup, LIVE_PopupBase, charaImage_, charaNameText_)

 public:
  using LIVE_PopupBase::Open;
  void Open(int characterId);

 private:
  Ref<VX::VX_ImageCustom> charaImage_;
  Ref<Text> charaNameText_;
};

class CheckNewStoryPopup : public LIVE_PopupBase {
  FIELDS_OF(CheckNewStoryPopup, LIVE_PopupBase, storyImage_, storyNameText_)

 public:
  using LIVE_PopupBase::Open;
  void Open(StoryCategory storyCategory, int storyId);

 private:
  Ref<VX::VX_ImageCustom> storyImage_;
  Ref<Text> storyNameText_;
};
}  // namespace Live
