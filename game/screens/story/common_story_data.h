// A story as lists and pages show it, whether it belongs to the main story, an idol or an event.
#pragma once

#include "game/data/assets/image_utility.h"
#include "game/data/master/tables/stories.h"
#include "game/story/story_utility.h"

namespace Live {
struct CommonStoryData {
  StoryCategory storyCategory = StoryCategory::NONE;
  int storyId = 0;
  std::string number;  // "第 3 話"; empty when it has none
  std::string title, summary;
  ImageUtility::ImageType storyImageType = ImageUtility::ImageType::NONE;
  bool isPlayableVoice = false, isToBeContinued = false;
  StoryUtility::State state = StoryUtility::Locked;  // the server decides it
  std::string condition;                             // the condition that opens it
  bool isSoon = false;                               // not out yet

  static CommonStoryData Of(const MasterMainStory& story);
  static CommonStoryData Of(const MasterCharacterStory& story);
  static CommonStoryData Of(const MasterEventStory& story);
  // A story of an idol or an event; of others only the category is known.
  static CommonStoryData CreateByStoryCategory(StoryCategory category, int storyId);

  bool IsOpen() const { return state != StoryUtility::Locked && !isSoon; }
  bool IsNew() const { return state == StoryUtility::New && !isSoon; }
};
using CommonStoryDataList = std::vector<CommonStoryData>;
}  // namespace Live
