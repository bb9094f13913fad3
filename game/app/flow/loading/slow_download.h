// Asks the player whether to go on when a download for which he waits hardly moves:
//
//   SlowDownload download;
//   co_await Until([&] { return isThere || download.IsGivenUp(); });
#pragma once

#include "game/app/flow/popups/common_popup.h"

namespace Live {
class SlowDownload : public Thing {
 public:
  ~SlowDownload() override;  // closes the question
  bool IsGivenUp();          // call it in each frame

 private:
  void Ask();

  uint64_t received_ = 0;  // bytes when something had come for the last time
  double since_ = Now.real;
  double patience_ = 10;  // seconds
  bool isGivenUp_ = false;
  Ref<CommonPopup> question_;
};
}  // namespace Live
