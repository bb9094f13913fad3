// Packs the sources in the folder CONTENT:
//
//   pack CONTENT BUILTIN SERVED [NAME...]
//     BUILTIN gets the files that come with the program, SERVED those of the resource server. With names, packs only
//     the files for BUILTIN whose names begin with them: look/parts.
//   pack --beside GAME CONTENT BUILTIN
//     For a program with content of its own that also shows the game's. GAME is the BUILTIN of the game, and is linked
//     into this one.
//   pack --watch ... PROGRAM...
//     Also starts the program, and packs all changes until it ends. The program reloads them while it runs.
//   pack --actions
//     Prints a page with all actions of state machines. In the folder of the project it also tells what they do.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "tools/pack/action_list.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/packing.h"
#include "tools/pack/sources.h"

namespace fs = std::filesystem;

struct Folders {
  std::string content, builtIn, served, game;  // only one of the last two is set
};
// Packs everything once, and prints all mistakes.
static bool Pack(const Folders& folders, const std::vector<std::string>& only = {}) {
  const size_t count = pack::PackAll(folders.builtIn, only, folders.game);
  const bool isServing = only.empty() && !folders.served.empty();
  const size_t servedCount =
      isServing ? pack::ServeAll(folders.served, folders.builtIn) + pack::ServeTables(folders.served) : 0;
  if (count + servedCount) std::printf("%zu files packed\n", count + servedCount), std::fflush(stdout);
  const std::set<std::string> mistakes = pack::TakeMistakes();
  for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s/%s\n", folders.content.c_str(), mistake.c_str());
  return mistakes.empty();
}

static pid_t Start(const fs::path& from, char* const* program) {
  const pid_t child = ::fork();
  if (child) return child;
  ::prctl(PR_SET_PDEATHSIG, SIGTERM);
  fs::current_path(from);
  ::execvp(*program, program);
  std::perror(*program);
  ::_exit(127);
}

// Changes are packed by a new process, because a build may have replaced this program since.
static int Watch(const fs::path& from, char* const* packer, char* const* program) {
  ::setenv("GOSEN_WATCH", "1", 1);
  std::string packed = pack::StampOfSources();
  const pid_t child = Start(from, program);
  for (int status = 0;; std::this_thread::sleep_for(std::chrono::milliseconds(200))) {
    if (::waitpid(child, &status, WNOHANG)) return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    try {
      std::string now = pack::StampOfSources();
      if (now == packed) continue;
      ::waitpid(Start(from, packer), &status, 0);
      if (WIFEXITED(status) && WEXITSTATUS(status) != 127) packed = std::move(now);
    } catch (const fs::filesystem_error&) {  // a file was deleted while it was being read
    }
  }
}

int main(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--actions")
    return std::fputs(pack::ListActions({"engine", "game", "content"}).c_str(), stdout) < 0;
  std::vector<char*> packer{arguments[0]};  // the command that packs once
  const auto takes = [&](std::string_view option) {
    const bool isNext = count > 1 && arguments[1] == option;
    if (isNext) ++arguments, --count;
    return isNext;
  };
  const bool isWatching = takes("--watch"), isBeside = takes("--beside");
  if (count < 4 + isWatching)
    return std::fprintf(stderr,
                        "pack CONTENT BUILTIN SERVED [NAME...]\n"
                        "pack --actions\n"
                        "pack --beside GAME CONTENT BUILTIN [NAME...]\n"
                        "pack --watch ... PROGRAM...\n"),
           2;
  if (isBeside) packer.push_back(arguments[0]);
  packer.insert(packer.end(), {arguments[1], arguments[2], arguments[3], nullptr});
  const Folders folders = isBeside ? Folders{arguments[2], fs::absolute(arguments[3]), "", fs::absolute(arguments[1])}
                                   : Folders{arguments[1], fs::absolute(arguments[2]), fs::absolute(arguments[3]), ""};
  const fs::path from = fs::current_path();
  std::error_code error;
  fs::current_path(folders.content, error);
  if (error) return std::fprintf(stderr, "%s: %s\n", folders.content.c_str(), error.message().c_str()), 2;
  if (!isWatching) return !Pack(folders, {arguments + 4, arguments + count});
  Pack(folders);
  return Watch(from, packer.data(), arguments + 4);
}
