#pragma once

namespace engine {
void TakeShots();  // reads the finished frame for SaveScreen
}
