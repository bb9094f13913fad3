// Photographs of the screen, which go among the player's pictures.
#pragma once

#include "engine/world.h"

namespace Live {
// Ends when the photograph is saved. It shows neither `hidden` nor taps. `told` receives the words for the player;
// without it they are a notice. `isUpright`: the page is that of a phone which is held upright.
engine::Task TakePhotograph(std::vector<engine::Ref<engine::GameObject>> hidden,
                            std::function<void(const std::string& words, bool isSaved)> told = nullptr,
                            bool isUpright = false);
}  // namespace Live
