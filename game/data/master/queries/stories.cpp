#include "game/data/master/queries/stories.h"

#include "game/data/master/tables/marathon_events.h"

namespace Live {
int64_t MasterEventStoryUtility::BeginOf(const MasterEventStory& story) {
  const auto* const event = MasterDataDatabase::FetchOne<&MasterMarathonConfig::EventId>(story.EventId);
  return event ? event->StartTime : 0;
}
const MasterEventStory* MasterEventStoryUtility::FetchPrologueByEventId(int eventStoryId,
                                                                        EventStoryUnlockCondition condition,
                                                                        int episodeNum) {
  using Row = MasterEventStory;
  constexpr const char* missing = "MasterEventStory is not found";
  if (condition != EventStoryUnlockCondition::Chapter)
    return MasterRow<&Row::EventStoryId, &Row::UnlockCondition>{missing}(eventStoryId, int(condition));
  return MasterRow<&Row::EventStoryId, &Row::UnlockCondition, &Row::EpisodeNum>{missing}(eventStoryId, int(condition),
                                                                                         episodeNum);
}

bool MasterCharacterStoryUtility::ExistsCharacterId(const MasterCharacterStory& story, int characterId) {
  const int named[] = {story.CharacterId1, story.CharacterId2, story.CharacterId3, story.CharacterId4,
                       story.CharacterId5};
  return std::ranges::find(named, characterId) != std::end(named);
}
}  // namespace Live
