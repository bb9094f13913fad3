#include "game/app/flow/loading/slow_download.h"

#include "game/app/flow/game_system.h"
#include "game/data/master/master_text.h"
#include "game/framework/network_manager.h"
#include "game/resources/loading/resource_manager.h"

namespace Live {
SlowDownload::~SlowDownload() {
  if (question_) question_->Close();
}

bool SlowDownload::IsGivenUp() {
  constexpr uint64_t kLeast = 32 << 10;  // bytes, which a slow network brings in this time
  const uint64_t received = VX::VX_NetworkManager::DownloadSize();
  const bool isWaiting = VX::VX_NetworkManager::Instance()->IsDownloading() &&
                         !VX::VX_ResourceManager::Instance()->IsTellingError() && !question_;
  if (!isWaiting || received >= received_ + kLeast) {
    received_ = received;
    since_ = Now.real;
  } else if (Now.real > since_ + patience_) {
    Ask();
  }
  return isGivenUp_;
}

void SlowDownload::Ask() {
  patience_ = 60;
  question_ = GameSystem::Instance()->OpenSystemPopup(
      CommonPopup::Size::Normal, CommonPopup::HeaderIcon::Caution, TextOf("Download.Slow"), TextOf("Download.WaitOn"),
      {{TextOf("Download.Wait"), CommonPopup::ButtonColor::Red, nullptr},
       {TextOf("Download.Stop"), CommonPopup::ButtonColor::Blue, [me = Ref<SlowDownload>(this)] {
          if (me) me->isGivenUp_ = true;
        }}});
}
}  // namespace Live
