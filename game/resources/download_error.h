#pragma once

#include <string>

namespace VX {
// The reason why a download failed.
struct DownloadError {
  std::string text;  // shown to the player; empty: no error
  bool isStorageFull = false;
};
}  // namespace VX
