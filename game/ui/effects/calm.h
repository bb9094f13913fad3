// The player can do without movement that tells nothing. Screens then change with a fade, and nothing sways.
#pragma once

namespace Ui {
inline bool isCalm = false;  // follows the player's settings
}
