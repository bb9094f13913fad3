#include "game/app/startup/device/local_push_notice_manager.h"

#include "game/data/master/queries/characters.h"
#include "game/data/session/stamina.h"
#include "game/data/settings/local_data_manager.h"
#include "game/framework/device/local_notification.h"
#include "game/framework/utility/time_utility.h"

namespace Live {
void LocalPushNoticeManager::RegisterNotifications() {
  if (std::exchange(currentState_, PushRegisterState::Registered) != PushRegisterState::Registered) RegisterStamina();
}
void LocalPushNoticeManager::CancelAllNotifications() {
  if (std::exchange(currentState_, PushRegisterState::Unregistered) != PushRegisterState::Unregistered)
    VX::VXLocalNotification::CancelSchedule();
}
void LocalPushNoticeManager::OnApplicationPause(bool isPaused) {
  if (isPaused) RegisterNotifications();
  else CancelAllNotifications();
}
void LocalPushNoticeManager::OnApplicationFocus(bool isFocused) {
  if (isFocused) CancelAllNotifications();
}

void LocalPushNoticeManager::RegisterStamina() {
  const SettingData& settings = LocalDataManager::Settings();
  if (!settings.isNoticeStaminaRecovered) return;
  const Date full = Stamina::StaminaAllRecoverLocalTime();
  if (HXBase::Utility::TimeUtility::GetUnixTime() >= full.seconds) return;
  const MasterCharacterMessage* const message = MasterCharacterMessageUtility::FetchOne(settings.noticeMemberId);
  VX::VXLocalNotification::SetSchedule(1, "ゴセンパレード", message ? message->StaminaRecoveryNotification() : "", full,
                                       "drawable/icon");
}
}  // namespace Live
