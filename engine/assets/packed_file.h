// What a worker makes of a packed file. The rest of the work is for the main thread, while this lives.
#pragma once

#include <atomic>
#include <mutex>

#include "engine/assets/kind.h"

namespace engine {
class PackedFile {
 public:
  explicit PackedFile(std::string path, Bundle::Decode decode = nullptr)
      : path(std::move(path)), decode_(std::move(decode)) {}
  ~PackedFile();
  PackedFile(const PackedFile&) = delete;
  // On any thread; who comes second waits for the first. What is damaged is left out, and the log says where.
  void Read();
  bool IsRead() const { return isRead_; }

  const std::string path;
  std::vector<std::string> needs;
  struct Part {
    std::string kind, name;
    AssetKind::Make make;
  };
  std::vector<Part> parts;
  bool isSound = false;  // false: nothing of it can be used

 private:
  std::span<const std::byte> Bytes();
  std::span<const std::byte> Map();
  void Unpack(std::span<const std::byte> bytes);
  const Bundle::Decode decode_;
  std::string decoded_;
  std::span<const std::byte> mapped_;
  std::once_flag once_;
  std::atomic<bool> isRead_ = false;
};
}  // namespace engine
