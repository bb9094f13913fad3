// What a story is to the player: the State of the records in stories.h.
#pragma once

namespace Live::StoryUtility {
enum State : int { Locked, New, Read };
}
