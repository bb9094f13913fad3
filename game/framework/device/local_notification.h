// Notifications that the device shows at a set time, even while the game is closed. Code that needs no such list calls
// engine/device.h.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/date.h"
#include "game/framework/words.h"

namespace VX::VXLocalNotification {
struct Notification {
  int id = 0;
  std::string title, body;
  Date time;
};

void SetSchedule(int id, std::string title, std::string body, Date time, std::string smallIconName);
std::vector<Notification> GetSchedule();  // the notifications that are still to come
std::optional<Notification> GetSchedule(int id);
void CancelSchedule();
void CancelSchedule(int id);
inline void CancelNotification() {}  // hides those that the device still shows; Linux keeps none
}  // namespace VX::VXLocalNotification
