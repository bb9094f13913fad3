// Tells the player of failures below the screens, over whatever is shown: a download, or settings for which the disk
// has no room. There is one dialog at a time.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/framework/singleton.h"

namespace Live {
class FailureDialogs final : public VX::SingletonBehaviour<FailureDialogs> {
 public:
  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  void Open(const char* path, bool isStorageFull);
  std::vector<std::function<void()>> retries_;
  bool isStorageFull_ = false, isNotSaved_ = false;
  Ref<Dialog> dialog_;
};
}  // namespace Live
