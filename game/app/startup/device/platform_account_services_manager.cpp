#include "game/app/startup/device/platform_account_services_manager.h"

#include "engine/machine.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"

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
  const auto say = [](const char* id) { return MessageManager::Instance()->GetRawMessage(id); };
  std::string all;
  const auto add = [&](std::string_view id, const std::string& name, const char* before) {
    all += Format(IsUnlocked(id) ? "{0}● {1}" : "{0}<color=#4c6b75>○ {1}</color>", before, name);
  };
  add(AchievementIdTutorialComplete, say("WRD80001150"), "");
  for (const auto& [level, id] : {std::pair(5, AchievementIdLevel5),
                                  {10, AchievementIdLevel10},
                                  {20, AchievementIdLevel20},
                                  {30, AchievementIdLevel30},
                                  {50, AchievementIdLevel50},
                                  {100, AchievementIdLevel100},
                                  {200, AchievementIdLevel200}})
    add(id, Format("Lv.{0}", level), level == 5 || level == 50 ? "\n\n" : "　　");
  CommonPopup::Create()->Open(CommonPopup::Size::Large, CommonPopup::HeaderIcon::None, say("Achievements.Title"), all,
                              {{say("WRD80100009")}});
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
ACTION(LIVE_PlatformAccountService_ShowUi) { PlatformAccountServicesManager::Instance()->ShowAchievementsUI(); }
}  // namespace Live
