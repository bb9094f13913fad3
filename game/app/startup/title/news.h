// Which news the player has read, by id. The device remembers it for the marks beside the headlines, and the server for
// the number on the home screen's bell.
#pragma once

namespace Live::News {
bool IsRead(int id);
void SetRead(int id);
}  // namespace Live::News
