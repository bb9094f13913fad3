// The services that the resource layer needs from higher layers, which install themselves here at the start.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace Live {
class ResourceHost {
 public:
  virtual ~ResourceHost() = default;
  // Both end in '/'.
  virtual std::string ResourceUrl() const = 0;
  virtual std::string MasterUrl() const = 0;

  // Reports the progress of all running downloads together, in bytes; both are 0 after the last one.
  virtual void ShowDownload(int64_t /*received*/, int64_t /*total*/) {}
  // Shows the player why a download failed, and calls `retry` when the message was read. False when nothing can show
  // it; then the request fails.
  virtual bool ShowError(const std::string& error, bool isStorageFull, std::function<void()> retry) {
    return tellError && tellError(error, isStorageFull, std::move(retry));
  }
  // The dialog for hosts that do not override ShowError.
  static inline std::function<bool(const std::string& error, bool isStorageFull, std::function<void()> retry)>
      tellError;
};
extern ResourceHost* resourceHost;  // without a host nothing is downloaded
}  // namespace Live
