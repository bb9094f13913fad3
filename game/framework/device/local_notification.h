// Notices that the device shows at their time, also when the game does not run.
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
std::vector<Notification> GetSchedule();  // those still to come
std::optional<Notification> GetSchedule(int id);
void CancelSchedule();
void CancelSchedule(int id);
}  // namespace VX::VXLocalNotification
