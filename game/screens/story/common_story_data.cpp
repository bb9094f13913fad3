#include "game/screens/story/common_story_data.h"

#include <algorithm>

#include "game/data/master/queries/stories.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"

namespace Live {
namespace {
template <class Story> StoryUtility::State StateOf(const std::vector<Story>& stories, int Story::*key, int id) {
  const auto found = std::ranges::find(stories, id, key);
  return found == stories.end() ? StoryUtility::Locked : StoryUtility::State(found->State);
}
CommonStoryData Common(const auto& story, StoryCategory category, int id) {
  return {.storyCategory = category,
          .storyId = id,
          .title = story.Title(),
          .summary = story.Summary(),
          .isPlayableVoice = story.VoiceFlag != 0,
          .isToBeContinued = story.ContinuedFlag != 0,
          .condition = story.UnlockText()};
}
}  // namespace

CommonStoryData CommonStoryData::Of(const MasterMainStory& story) {
  const auto session = DataManager::Instance();
  constexpr int side = 1;
  CommonStoryData data =
      Common(story, story.EpisodeType == side ? StoryCategory::Sub : StoryCategory::Main, story.MainStoryId);
  data.number = story.Header();
  data.storyImageType = ImageUtility::ImageType::ms_st;
  data.state = StateOf(Player().PlayerMainStoryList, &Api::PlayerMainStory::MainStoryId, data.storyId);
  data.isSoon = story.ReleaseTime >= session->CurrentTimeNum();
  return data;
}
CommonStoryData CommonStoryData::Of(const MasterCharacterStory& story) {
  CommonStoryData data = Common(story, StoryCategory::Character, story.CharacterStoryId);
  data.storyImageType = ImageUtility::ImageType::cs_st;
  data.state = StateOf(Player().PlayerCharacterStoryList, &Api::PlayerCharacterStory::CharacterStoryId, data.storyId);
  return data;
}
CommonStoryData CommonStoryData::Of(const MasterEventStory& story) {
  CommonStoryData data = Common(story, StoryCategory::Event, story.EventStoryId);
  data.number = Format(TextOf("WRD80002094"), story.EpisodeNum + 1);  // an event begins with episode 0
  data.storyImageType = ImageUtility::ImageType::es_st;
  data.state = StateOf(Player().PlayerEventStoryList, &Api::PlayerEventStory::EventStoryId, data.storyId);
  return data;
}
CommonStoryData CommonStoryData::CreateByStoryCategory(StoryCategory category, int storyId) {
  if (category == StoryCategory::Event)
    if (const auto* const story = MasterEventStoryUtility::FetchOne(storyId, ServerClock::CurrentTimeNum()))
      return Of(*story);
  if (category == StoryCategory::Character)
    if (const auto* const story = MasterCharacterStoryUtility::FetchOne(storyId)) return Of(*story);
  return {.storyCategory = category};
}
}  // namespace Live
