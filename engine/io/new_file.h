// A file that comes to be whole or not at all: it is written beside its place and renamed at the end.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
// May be used on any thread, by one at a time. After a failure Reason() tells what the system said.
class NewFile {
 public:
  explicit NewFile(std::string path) : path_(std::move(path)) {}
  ~NewFile();  // unfinished, it leaves nothing behind
  NewFile(const NewFile&) = delete;

  bool Open(int rights = 0644);  // makes missing folders
  bool Reserve(int64_t size);    // false when the disk has no room for so much
  bool Write(std::string_view bytes);
  bool Settle(bool mustLast = true);  // all is written, still beside its place, and safe from a loss of power
  bool Finish();
  std::string Reason() const;
  bool IsDiskFull() const;  // that was the reason

 private:
  bool Failed();
  std::string path_, beside_;
  int file_ = -1, error_ = 0;
};
}  // namespace engine
