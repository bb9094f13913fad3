// Writes a report while the program runs: the device, the player and all errors, with a picture of the screen at the
// last of them. When the program crashes, the report stays in the folder "crashes"; a normal end deletes it.
#pragma once

#include "game/framework/singleton.h"

namespace Live {
class CrashReportManager final : public VX::SingletonBehaviour<CrashReportManager> {
 public:
  void SetUserId(std::string_view userId) { addExtraData("UserId", userId); }
  void addExtraData(std::string_view key, std::string_view value);
  void OnApplicationPause(bool isPaused) override;
  void OnApplicationQuit() override;
  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  double nextPicture_ = 0;
};
}  // namespace Live
