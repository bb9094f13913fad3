// What a worker makes of a packed file. The rest of the work is for the main thread, while this lives.
#pragma once

#include <atomic>
#include <mutex>

#include "engine/assets/kind.h"

namespace engine {
class PackedFile {
 public:
  explicit PackedFile(std::string path) : path(std::move(path)) {}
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
  std::span<const std::byte> Map();
  void Decode(std::span<const std::byte> bytes);
  std::span<const std::byte> mapped_;
  std::once_flag once_;
  std::atomic<bool> isRead_ = false;
};
}  // namespace engine
