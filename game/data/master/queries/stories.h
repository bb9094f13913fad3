// Queries for the episodes of all stories.
#pragma once

#include "game/data/master/queries/returning_row.h"
#include "game/data/master/tables/stories.h"

namespace Live {
namespace MasterMainStoryUtility {
inline constexpr MasterRow<&MasterMainStory::MainStoryId> FetchOne{"MasterMainStory is not found.(id:{0})"};
}  // namespace MasterMainStoryUtility

// What MasterStoryUnlockCondition::UnlockType means.
enum class UnlockType { Always = 1, StoryRead, FriendshipLevel, Card };

enum class EventStoryUnlockCondition { Prologue = 1, Chapter, Epilogue };
NAMES(EventStoryUnlockCondition, Prologue, Chapter, Epilogue)
namespace MasterEventStoryUtility {
int64_t BeginOf(const MasterEventStory& story);  // with its event
inline constexpr ReturningRow<&MasterEventStory::EventStoryId, BeginOf> FetchOne{
    "MasterEventStory is not found by eventStoryId (id:{0})"};
// All parts of a story share its id. Only chapters have numbers.
const MasterEventStory* FetchPrologueByEventId(int eventStoryId, EventStoryUnlockCondition condition,
                                               int episodeNum = 0);
}  // namespace MasterEventStoryUtility

namespace MasterCharacterStoryUtility {
inline constexpr MasterRow<&MasterCharacterStory::CharacterStoryId> FetchOne{
    "MasterCharacterStory is not found by characterStoryId (id:{0})"};
inline constexpr MasterRowsSince<&MasterCharacterStory::ReleaseTime> FetchDisplayableAll;
bool ExistsCharacterId(const MasterCharacterStory& story, int characterId);  // whether she appears in it
}  // namespace MasterCharacterStoryUtility
}  // namespace Live
