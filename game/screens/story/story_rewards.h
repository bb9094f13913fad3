// The rewards for reading. Each of these shows them once, and ends when the player has seen everything.
#pragma once

#include "game/story/story_utility.h"

namespace Live {
engine::Task ShowMainStoryRewards();
engine::Task ShowFirstReadBonus(StoryCategory category);  // of the stories of idols or events
}  // namespace Live
