// Photographs of the screen, which show it as the player has seen it.
#pragma once

#include <functional>
#include <string>

#include "engine/ref.h"

namespace engine {
// Like SaveScreen. `isUpright`: the phone is held upright, so the left side of the screen is at the top.
void SavePhotograph(std::string path, bool isUpright, Ref<Thing> owner, std::function<void(bool isSaved)> done);
}  // namespace engine
