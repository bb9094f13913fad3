// Notices when another program destroys the window, or when the window system ends the connection.
#pragma once

namespace engine {
void WatchWindow();  // after it was opened
bool IsWindowLost();
}  // namespace engine
