#include "game/app/flow/popups/new_popups.h"

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/stories.h"

namespace Live {
REGISTER(CheckNewMemberPopup)
REGISTER(CheckNewStoryPopup)
using enum ImageUtility::ImageType;

void CheckNewMemberPopup::Open(int characterId) {
  if (const MasterCharacter* const member = MasterCharacterUtility::FetchMasterCharacter(characterId)) {
    ImageUtility::LoadAsset(charaImage_, chr_sqm, {characterId, 1});
    charaNameText_->text = member->Name();
  }
  Open();
}
void CheckNewStoryPopup::Open(StoryCategory storyCategory, int storyId) {
  const auto show = [&](const auto* story, ImageUtility::ImageType picture) {
    if (!story) return;
    ImageUtility::LoadAsset(storyImage_, picture, {storyId});
    storyNameText_->text = story->Title();
  };
  switch (storyCategory) {
    case StoryCategory::Event:
      show(MasterDataDatabase::FetchOne<&MasterEventStory::EventStoryId>(storyId), es_st);
      break;
    case StoryCategory::Character:
      show(MasterDataDatabase::FetchOne<&MasterCharacterStory::CharacterStoryId>(storyId), cs_st);
      break;
    case StoryCategory::Main:
    case StoryCategory::Sub: show(MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(storyId), ms_st); break;
    case StoryCategory::NONE: break;
  }
  Open();
}
}  // namespace Live
