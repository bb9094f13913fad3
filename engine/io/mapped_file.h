// A file that is read like memory. The system keeps its pages in the file cache, and takes them back when it needs
// them.
#pragma once

#include <cstddef>
#include <span>
#include <string>

namespace engine {
class MappedFile {
 public:
  explicit MappedFile(const std::string& path);  // throws if it cannot be read
  ~MappedFile();
  MappedFile(const MappedFile&) = delete;
  static void Fetch(std::span<const std::byte> part);  // reading it does not wait then

  const std::span<const std::byte> bytes;
};
}  // namespace engine
