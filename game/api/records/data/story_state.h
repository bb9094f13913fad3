// Whether the player can read a story, and has read it: the State of the records in stories.h.
#pragma once

namespace Live::StoryUtility {
enum State : int { Locked, New, Read };
}
