#pragma once

namespace engine {
void TakeShots();  // of the finished frame, for SaveScreen
}
