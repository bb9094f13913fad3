// Achievements. No service keeps them on this system, so the device does. The player is signed in from
// the start.
#pragma once

#include <array>
#include <functional>
#include <string_view>

#include "game/framework/singleton.h"

namespace Live {
class PlatformAccountServicesManager final : public VX::SingletonBehaviour<PlatformAccountServicesManager> {
 public:
  static constexpr std::string_view AchievementIdTutorialComplete = "tutorial", AchievementIdLevel5 = "level5",
                                    AchievementIdLevel10 = "level10", AchievementIdLevel20 = "level20",
                                    AchievementIdLevel30 = "level30", AchievementIdLevel50 = "level50",
                                    AchievementIdLevel100 = "level100", AchievementIdLevel200 = "level200";

  bool IsAuthenticated() const;
  void Signin(const std::function<void()>& success, const std::function<void()>& failed = nullptr);
  void SignOut();
  void UnlockAchievement(std::string_view achievementId);  // only while signed in
  bool IsUnlocked(std::string_view achievementId) const;
  void ShowAchievementsUI();  // a dialog with all of them
};
}  // namespace Live
