// Writes files atomically: to a temporary file in the same folder, which is renamed at the end.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
// For one thread at a time. After a failure, Reason() has the system's error message.
class NewFile {
 public:
  explicit NewFile(std::string path) : path_(std::move(path)) {}
  ~NewFile();  // deletes the temporary file unless Finish was called
  NewFile(const NewFile&) = delete;

  bool Open(int rights = 0644);  // creates missing folders
  bool Reserve(int64_t size);    // false: the disk has not enough free space
  bool Write(std::string_view bytes);
  bool Settle(bool mustLast = true);  // closes the temporary file; with `mustLast` it survives a power failure
  bool Finish(bool mustLast = true);  // renames it
  std::string Reason() const;
  bool IsDiskFull() const;  // whether the last failure had this reason

 private:
  bool Failed();
  std::string path_, beside_;
  int file_ = -1, error_ = 0;
};
}  // namespace engine
