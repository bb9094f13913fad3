#include "engine/files.h"

#include <SDL2/SDL_filesystem.h>
#include <SDL2/SDL_stdinc.h>
#include <sys/statvfs.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <system_error>

#include "engine/io/new_file.h"
#include "engine/log.h"

namespace engine::Files {
namespace fs = std::filesystem;
namespace {
std::string FromSdl(char* path) {
  if (!path) Fail("the system names no folder for the program's files");
  const std::unique_ptr<char, void (*)(void*)> owned(path, SDL_free);
  return path;
}
std::string Root(const char* variable, char* (*usual)()) {
  const char* moved = std::getenv(variable);
  const fs::path root = moved && *moved ? std::string(moved) : FromSdl(usual());
  return (fs::absolute(root) / "").lexically_normal();
}

// Names may come from downloaded lists and archives.
std::string Below(const std::string& root, std::string_view name) {
  const fs::path path(name);
  const bool leaves = path.is_absolute() || std::find(path.begin(), path.end(), "..") != path.end();
  if (leaves || name.find('\0') != name.npos) {
    LogError("{0} is no name for a file of the program", name);
    return {};
  }
  return root + std::string(name);
}

bool Failed(std::string_view what, const std::string& path, const std::string& reason) {
  LogError("{0} cannot be {1}: {2}", path, what, reason);
  return false;
}
std::string Reason() { return std::generic_category().message(errno); }
}  // namespace

// The roots are never destroyed, because background threads may still use them when the program ends.
std::string Saved(std::string_view name) {
  static const auto& root = *new std::string(Root("GOSEN_SAVED", [] { return SDL_GetPrefPath("", "gosen"); }));
  return Below(root, name);
}
std::string BuiltIn(std::string_view name) {
  static const auto& root = *new std::string(Root("GOSEN_CONTENT", [] {
    const std::string beside = FromSdl(SDL_GetBasePath()) + "content";
    return SDL_strdup(beside.c_str());
  }));
  return Below(root, name);
}

bool Exists(const std::string& path) {
  std::error_code ignored;
  return fs::exists(path, ignored);
}

std::optional<std::string> Read(const std::string& path) {
  const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
  std::string bytes;
  if (file) {
    std::error_code unknown;
    const auto size = fs::file_size(path, unknown);
    bytes.resize(unknown ? 4096 : size + 1);  // one byte more than the size, to reach the end of the file with one call
    size_t read = 0;
    while (const size_t more = std::fread(bytes.data() + read, 1, bytes.size() - read, file.get())) {
      read += more;
      if (read == bytes.size()) bytes.resize(2 * read);
    }
    bytes.resize(read);
  }
  if (!file || std::ferror(file.get())) {
    Failed("read", path, Reason());
    return {};
  }
  return bytes;
}

bool Write(const std::string& path, std::string_view bytes) {
  NewFile file(path);
  return (file.Open() && file.Write(bytes) && file.Finish()) || Failed("written", path, file.Reason());
}

bool Move(const std::string& from, const std::string& to) {
  std::error_code ignored;  // renaming reports the error
  fs::create_directories(fs::path(to).parent_path(), ignored);
  if (!std::rename(from.c_str(), to.c_str())) return true;
  if (errno == EXDEV && fs::is_regular_file(from, ignored)) return Copy(from, to) && Remove(from);
  return Failed("moved to " + to, from, Reason());
}

bool Copy(const std::string& from, const std::string& to) {
  const std::unique_ptr<FILE, int (*)(FILE*)> source(std::fopen(from.c_str(), "rbe"), std::fclose);
  if (!source) return Failed("copied", from, Reason());
  NewFile copy(to);
  bool isGood = copy.Open();
  std::string piece(1 << 18, 0);
  while (const size_t read = isGood ? std::fread(piece.data(), 1, piece.size(), source.get()) : 0)
    isGood = copy.Write({piece.data(), read});
  if (std::ferror(source.get())) return Failed("copied", from, Reason());
  return (isGood && copy.Finish()) || Failed("written", to, copy.Reason());
}

bool Remove(const std::string& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return !error || Failed("removed", path, error.message());
}

std::vector<std::string> List(const std::string& folder, std::string_view ending) {
  std::vector<std::string> found;
  std::error_code error;
  for (fs::directory_iterator at(folder, error); !error && at != fs::directory_iterator(); at.increment(error)) {
    std::string path = at->path();
    std::error_code ignored;
    if (path.ends_with(ending) && at->is_regular_file(ignored)) found.push_back(std::move(path));
  }
  if (error) Failed("listed", folder, error.message());
  std::sort(found.begin(), found.end());
  return found;
}

int64_t FreeMegabytes() {
  struct statvfs disk;
  const std::string root = Saved("");
  if (statvfs(root.c_str(), &disk)) {
    Failed("measured", root, Reason());
    return 0;
  }
  return int64_t(disk.f_bavail) * int64_t(disk.f_frsize) >> 20;
}
}  // namespace engine::Files
