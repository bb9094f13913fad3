#include "game/app/startup/device/platform_account_services_manager.h"

#include "engine/machine.h"
#include "game/app/flow/dialog.h"
#include "game/data/settings/local_data_manager.h"
#include "game/ui/popup/popup_manager.h"
#include "game/ui/then.h"

namespace Live {
static constexpr const char *signedOut = "GamesServicesLeft", *achievements = "Achievements";
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }

bool PlatformAccountServicesManager::IsAuthenticated() const { return !Flags().IsFlag(signedOut, {1}); }
void PlatformAccountServicesManager::Signin(const std::function<void()>& success, const std::function<void()>&) {
  if (!IsAuthenticated()) Flags().FlagOff(signedOut, {1});
  if (success) success();
}
void PlatformAccountServicesManager::SignOut() { Flags().FlagOn(signedOut, {1}); }
void PlatformAccountServicesManager::UnlockAchievement(std::string_view achievementId) {
  if (IsAuthenticated() && !IsUnlocked(achievementId)) Flags().FlagOn(achievements, {achievementId});
}
bool PlatformAccountServicesManager::IsUnlocked(std::string_view achievementId) const {
  return Flags().IsFlag(achievements, {achievementId});
}

void PlatformAccountServicesManager::ShowAchievementsUI() {
  const auto dialog = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>("dialogs/achievements");
  for (const std::string_view id :
       {AchievementIdTutorialComplete, AchievementIdLevel5, AchievementIdLevel10, AchievementIdLevel20,
        AchievementIdLevel30, AchievementIdLevel50, AchievementIdLevel100, AchievementIdLevel200})
    dialog->Object()->GetBelow(id)->GetBelow("On")->SetActive(IsUnlocked(id));
  dialog->Open();
}

// Signs in for achievements.
STAYING_ACTION(LIVE_PlatformAccountService_Signin, EventName onSucceeded) {
  PlatformAccountServicesManager::Instance()->Signin(While(this, [=, this] { Send(onSucceeded); }),
                                                     While(this, [this] { Finish(); }));
}
ACTION(LIVE_PlatformAccountService_ShowUi) { PlatformAccountServicesManager::Instance()->ShowAchievementsUI(); }
}  // namespace Live
