// What a developer wants to know when the program has died: the device, the player, what was going on, errors. It is
// written down while all is well; a run that does not end by itself leaves its report in the folder "crashes".
#pragma once

#include "game/framework/singleton.h"

namespace Live {
class CrashReportManager final : public VX::SingletonBehaviour<CrashReportManager> {
 public:
  void SetUserId(std::string_view userId) { addExtraData("UserId", userId); }
  void addExtraData(std::string_view key, std::string_view value);
  void OnApplicationPause(bool isPaused) override;
  void OnApplicationQuit() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;
};
}  // namespace Live
