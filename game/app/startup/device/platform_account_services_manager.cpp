#include "game/app/startup/device/platform_account_services_manager.h"

#include "engine/machine.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
static constexpr const char *signedIn = "GamesServices", *achievements = "Achievements";
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }

bool PlatformAccountServicesManager::IsAuthenticated() const { return Flags().IsFlag(signedIn, {1}); }
void PlatformAccountServicesManager::Signin(const std::function<void()>& success, const std::function<void()>&) {
  if (!IsAuthenticated()) Flags().FlagOn(signedIn, {1});
  if (success) success();
}
void PlatformAccountServicesManager::SignOut() { Flags().FlagOff(signedIn, {1}); }
void PlatformAccountServicesManager::UnlockAchievement(std::string_view achievementId) {
  if (IsAuthenticated() && !IsUnlocked(achievementId)) Flags().FlagOn(achievements, {achievementId});
}
bool PlatformAccountServicesManager::IsUnlocked(std::string_view achievementId) const {
  return Flags().IsFlag(achievements, {achievementId});
}

// Signs in for achievements.
STAYING_ACTION(LIVE_PlatformAccountService_Signin, EventName onSucceeded) {
  const Ref<Thing> me = this;
  PlatformAccountServicesManager::Instance()->Signin(
      [=, this] {
        if (me) Send(onSucceeded);
      },
      [end = FinishOr({})] { end(true); });
}
}  // namespace Live
