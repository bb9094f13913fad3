// The player's stories. State is 0 for a locked story, 1 for an unlocked and new one, and 2 for a read one.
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
