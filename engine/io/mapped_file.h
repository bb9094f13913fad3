// A file that is read like memory. The system keeps its pages in the file cache, and those that were read count as
// memory of the program until Leave.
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
  static void Leave(std::span<const std::byte> part);  // it can still be read

  const std::span<const std::byte> bytes;
};
}  // namespace engine
