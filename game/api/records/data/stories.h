// Stories. Their State: 0 locked, 1 released and new, 2 read.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerMainStory {
  int MainStoryId = 0;
  int State = 0;
  FIELDS(PlayerMainStory, MainStoryId, State)
};
struct PlayerCharacterStory {
  int CharacterStoryId = 0;
  int State = 0;
  FIELDS(PlayerCharacterStory, CharacterStoryId, State)
};
struct PlayerEventStory {
  int EventStoryId = 0;
  int State = 0;
  FIELDS(PlayerEventStory, EventStoryId, State)
};
}  // namespace Live::Api
