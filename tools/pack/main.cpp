// pack CONTENT OUT [NAME...]: makes the packed files in OUT that belong to the sources in CONTENT, or only those whose
// names begin so: look/parts.
// pack --watch CONTENT OUT PROGRAM...: also starts the program, and packs whatever changes until it ends. The program
// takes that up while it runs.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <thread>

#include "tools/pack/packing.h"

namespace fs = std::filesystem;

// Packs once, with all mistakes.
static bool Pack(const std::string& content, const std::string& out, const std::vector<std::string>& only = {}) {
  if (const size_t count = pack::PackAll(out, only)) std::printf("%zu files packed\n", count), std::fflush(stdout);
  const std::set<std::string> mistakes = pack::TakeMistakes();
  for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s/%s\n", content.c_str(), mistake.c_str());
  return mistakes.empty();
}

static int Watch(const std::string& content, const std::string& out, const fs::path& from, char** program) {
  ::setenv("GOSEN_WATCH", "1", 1);
  std::string packed = pack::StampOfSources();
  const pid_t child = ::fork();
  if (!child) {
    fs::current_path(from);
    ::execvp(*program, program);
    std::perror(*program);
    ::_exit(127);
  }
  for (int status = 0;; std::this_thread::sleep_for(std::chrono::milliseconds(200))) {
    if (::waitpid(child, &status, WNOHANG)) return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    try {
      if (std::string now = pack::StampOfSources(); now != packed) packed = std::move(now), Pack(content, out);
    } catch (const fs::filesystem_error&) {  // a file went while it was looked at
    }
  }
}

int main(int count, char** arguments) {
  const bool isWatching = count > 4 && std::string_view(arguments[1]) == "--watch";
  if (isWatching) ++arguments;
  else if (count < 3)
    return std::fprintf(stderr, "pack CONTENT OUT [NAME...]\npack --watch CONTENT OUT PROGRAM...\n"), 2;
  const std::string content = arguments[1], out = fs::absolute(arguments[2]);
  const fs::path from = fs::current_path();
  std::error_code error;
  fs::create_directories(out, error);
  if (!error) fs::current_path(content, error);
  if (error) return std::fprintf(stderr, "%s: %s\n", content.c_str(), error.message().c_str()), 2;
  if (!isWatching) return !Pack(content, out, {arguments + 3, arguments + count});
  Pack(content, out);
  return Watch(content, out, from, arguments + 3);
}
