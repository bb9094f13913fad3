// The characters in the home room.
#pragma once

#include <vector>

#include "engine/task.h"
#include "game/screens/home/room/home_3d_script_manager.h"

namespace Live::HomeCharacters {
// Three different ones: the candidates in their order, and others of `owned`, drawn by chance, for those that repeat.
// Fewer when there are not enough.
std::vector<int> Choose(const std::vector<int>& candidates, std::vector<int> owned);
std::vector<int> Choose();  // the first three of the favourite unit

// Brings them to their places, with their scripts.
Task Load(Ref<Home3DScriptManager> host, std::vector<int> characterIds);
}  // namespace Live::HomeCharacters
