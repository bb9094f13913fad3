// What the resource layer needs of the layers above it, which install themselves here when they start.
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

  // Bytes of all files that are on their way, as it goes on; both 0: no more are.
  virtual void ShowDownload(int64_t /*received*/, int64_t /*total*/) {}
  // A download has failed: the player is told why, and `retry` is called when he has read it. False: there is nobody to
  // tell, and the request fails.
  virtual bool ShowError(const std::string& error, bool isStorageFull, std::function<void()> retry) {
    return tellError && tellError(error, isStorageFull, std::move(retry));
  }
  // For all hosts that have no way of their own.
  static inline std::function<bool(const std::string& error, bool isStorageFull, std::function<void()> retry)>
      tellError;
};
extern ResourceHost* resourceHost;  // none until somebody has installed himself: then nothing is downloaded
}  // namespace Live
