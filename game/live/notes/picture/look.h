// The colors of everything that a live draws in code.
#pragma once

#include "engine/maths.h"

namespace Live::InGame::Look {
using engine::Color;
inline constexpr Color poppy{1, 0.302f, 0.369f, 1}, rose{1, 0.616f, 0.706f, 1}, lemon{1, 0.788f, 0.18f, 1},
    mint{0.184f, 0.796f, 0.643f, 1}, lagoon{0.09f, 0.58f, 0.722f, 1};
inline constexpr Color lines[] = {poppy, rose, lemon, mint,
                                  lagoon};  // ordered from top to bottom, or from outside to inside
inline constexpr Color ink{0.0706f, 0.204f, 0.247f, 1};
inline constexpr Color staff{0.184f, 0.337f, 0.384f, 1};  // the empty part of a gauge
inline constexpr Color pale{0.663f, 0.788f, 0.812f, 1};
}  // namespace Live::InGame::Look
