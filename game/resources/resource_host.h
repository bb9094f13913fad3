// The services that the resource layer needs from higher layers, which install themselves.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/resources/download_error.h"

namespace Live {
// Knows the addresses of the present files. It is the session, however the program was started.
class ResourceHost {
 public:
  virtual ~ResourceHost() = default;
  // Both end in '/'.
  virtual std::string ResourceUrl() const = 0;
  virtual std::string MasterUrl() const = 0;
};
extern ResourceHost* resourceHost;  // without a host nothing is downloaded

// Shows downloads to the player. Without a view, requests fail when their download does.
class DownloadView {
 public:
  virtual ~DownloadView() = default;
  // Receives the progress of all running downloads together, in bytes; both are 0 after the last one.
  virtual void ShowDownload(int64_t received, int64_t total) = 0;
  // Tells why a download failed. `answer` receives whether the player wants to try again. False when nothing can show
  // it.
  virtual bool ShowError(const VX::DownloadError& error, std::function<void(bool isAgain)> answer) = 0;
};
extern DownloadView* downloadView;
}  // namespace Live
