// For tests on a device that has only what the start downloads:
//
//   ASSERT_TRUE(Until(DownloadFirst()));
//   LateDownloads late;
//   ...
//   EXPECT_EQ(late.Take(), "");
#pragma once

#include <memory>

#include "engine/log.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"

namespace Live {
// The result tells whether all files are there.
inline std::function<bool()> DownloadFirst() {
  std::vector<std::string> keys;
  for (const auto& file : ServerFileManager::Instance()->GetFirstDataList()) keys.push_back(file.key);
  const auto isThere = std::make_shared<bool>();
  const auto resources = VX::VX_ResourceManager::Instance();
  resources->Downloads(keys, resources, {.finished = [=](const auto& failed) { *isThere = failed.empty(); }});
  return [=] { return *isThere; };
}

// Listens to the log. Lives tell of downloads by themselves, other screens while `isAllThere` is set.
class LateDownloads {
 public:
  LateDownloads() : sink_(std::exchange(logSink, Listen)) {}
  ~LateDownloads() { logSink = sink_; }
  std::string Take() { return std::exchange(all_, {}); }

 private:
  static void Listen(LogLevel level, std::string_view text) {
    if (text.ends_with("while somebody plays")) all_ += std::string(text) + "\n";
    PrintLog(level, text);
  }
  static inline std::string all_;
  void (*const sink_)(LogLevel level, std::string_view text);
};
}  // namespace Live
