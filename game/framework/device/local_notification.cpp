#include "game/framework/device/local_notification.h"

#include "engine/device.h"

namespace VX::VXLocalNotification {
void SetSchedule(int id, std::string title, std::string body, Date time, std::string smallIconName) {
  Device::Notify({id, time.seconds, std::move(title), std::move(body), std::move(smallIconName)});
}
std::vector<Notification> GetSchedule() {
  std::vector<Notification> schedule;
  for (Device::Notice& notice : Device::Notices())
    schedule.push_back({notice.id, std::move(notice.title), std::move(notice.text), {notice.time}});
  return schedule;
}
std::optional<Notification> GetSchedule(int id) {
  for (Notification& notification : GetSchedule())
    if (notification.id == id) return std::move(notification);
  return std::nullopt;
}
void CancelSchedule() { Device::CancelNotices(); }
void CancelSchedule(int id) { Device::CancelNotice(id); }
}  // namespace VX::VXLocalNotification
