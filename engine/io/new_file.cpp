#include "engine/io/new_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <system_error>
#include <utility>

#include "engine/core/long_frames.h"

namespace engine {
bool NewFile::Failed() {
  error_ = errno;
  return false;
}

bool NewFile::Open(int rights) {
  std::error_code ignored;  // opening the file reports the error
  std::filesystem::create_directories(std::filesystem::path(path_).parent_path(), ignored);
  // Several threads or programs may write the same file at the same time.
  static std::atomic<int> count = 0;
  std::string beside = path_ + "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".part";
  file_ = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, rights);
  if (file_ < 0) return Failed();
  beside_ = std::move(beside);
  return true;
}

bool NewFile::Reserve(int64_t size) {
  // Some file systems do not support this.
  return size <= 0 || !fallocate(file_, FALLOC_FL_KEEP_SIZE, 0, size) || (errno != ENOSPC && errno != EFBIG) ||
         Failed();
}

bool NewFile::Write(std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file_, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return Failed();
    bytes.remove_prefix(size_t(written));
  }
  return true;
}

bool NewFile::Settle(bool mustLast) {
  if (file_ < 0) return true;
  const FramePart part("writing", path_);
  if (mustLast && fsync(file_)) return Failed();
  return !close(std::exchange(file_, -1)) || Failed();
}
bool NewFile::Finish(bool mustLast) {
  if (!Settle(mustLast)) return false;
  if (std::rename(beside_.c_str(), path_.c_str())) return Failed();
  beside_.clear();
  return true;
}

NewFile::~NewFile() {
  if (file_ >= 0) close(file_);
  if (!beside_.empty()) unlink(beside_.c_str());
}

bool NewFile::IsDiskFull() const { return error_ == ENOSPC || error_ == EDQUOT || error_ == EFBIG; }
std::string NewFile::Reason() const { return std::generic_category().message(error_); }
}  // namespace engine
