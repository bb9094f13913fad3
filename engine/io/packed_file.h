// The part of loading a packed file that runs on a worker thread. The object must live until the main thread has
// created all assets.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>

#include "engine/io/mapped_file.h"
#include "engine/io/packed_format.h"

namespace engine {
class PackedFile {
 public:
  explicit PackedFile(std::string path, Bundle::Decode decode = nullptr)
      : path(std::move(path)), decode_(std::move(decode)) {}
  PackedFile(const PackedFile&) = delete;
  // Reads the file once, on any thread; a second caller waits. Damaged entries are logged and skipped.
  void Read();
  bool IsRead() const { return isRead_; }

  const std::string path;
  std::vector<std::string> needs;
  struct Content {
    std::string kind, name;
    AssetKind::Make make;
  };
  std::vector<Content> contents;
  bool isSound = false;  // false: the whole file is unusable

 private:
  std::span<const std::byte> Bytes();
  void Unpack(std::span<const std::byte> bytes);
  const Bundle::Decode decode_;
  std::string decoded_;
  std::optional<MappedFile> mapped_;
  std::once_flag once_;
  std::atomic<bool> isRead_ = false;
};
}  // namespace engine
