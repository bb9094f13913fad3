// server [--now TIME] [--days COUNT] [--maintenance TIME] FOLDER PROGRAM...: serves the packed files in FOLDER and the
// game server, starts the program, and ends with it. --now sets the clock of the game server: 2026-12-24T20:00. With
// --days the program is started again on each of the following days, until it fails. The game server is being
// maintained until the TIME of --maintenance.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "engine/assets.h"
#include "engine/date.h"
#include "engine/log.h"
#include "game/framework/settings.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "tools/server/pages/pages.h"

using namespace server;

static int64_t TimeOf(const char* time) {
  const auto date = engine::Date::Parse(time, kZone);
  if (!date) std::fprintf(stderr, "%s is no time\n", time), std::exit(2);
  return date->seconds;
}

static std::string TextOf(const char* name) {
  const auto file = engine::BuiltIn<engine::TextFile>(name);
  return file ? file->text : "";
}

static std::shared_ptr<Game> AddGame(Server& server, const std::string& folder, const std::atomic<int64_t>& ahead) {
  try {
    return server::AddGame(server, {.accounts = engine::Files::Saved("accounts"),
                                    .master = folder + "/" + Live::ResourceManagerLogic::masterDataFileName,
                                    .payloadKey = VX::Settings::Get().payloadKey,
                                    .news = TextOf("news"),
                                    .banners = server.Address() + "banners/",
                                    .maintenance = TextOf("maintenance"),
                                    .headers = KeyHeaders(folder),
                                    .now = [&ahead] { return std::time(nullptr) + ahead; }});
  } catch (...) {
    engine::LogException("the game server");  // the packed files are served nevertheless
    return nullptr;
  }
}

// An automatic player who goes the game's main way begins on a fresh machine. Returns the folder of that, which is for
// this one time.
static std::string PrepareFreshMachine(int count, char** arguments) {
  const auto has = [&](std::string_view option) {
    return std::find(arguments, arguments + count, option) != arguments + count;
  };
  if (!has("--autoplay") || has("--live") || has("--scene") || std::getenv("GOSEN_SAVED")) return {};
  std::string folder = (std::filesystem::temp_directory_path() / "gosen-XXXXXX").string();
  if (!::mkdtemp(folder.data())) return std::perror(folder.c_str()), std::exit(1), "";
  ::setenv("GOSEN_SAVED", (folder + "/").c_str(), 1);
  return folder;
}

static pid_t Begin(char** program) {
  const pid_t child = ::fork();
  if (child) return child;
  ::prctl(PR_SET_PDEATHSIG, SIGTERM);
  std::signal(SIGINT, SIG_DFL);
  ::execvp(program[0], program);
  std::perror(program[0]);
  ::_exit(127);
}
static int WaitFor(pid_t child) {
  int status = 0;
  ::waitpid(child, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

int main(int count, char** arguments) {
  static std::atomic<int64_t> ahead = 0;  // the game's clock is so many seconds ahead of that of the machine
  int64_t maintainedUntil = 0;
  int days = 1;
  for (; count > 2 && std::string_view(arguments[1]).starts_with("--"); arguments += 2, count -= 2) {
    if (arguments[1] == std::string_view("--now")) ahead = TimeOf(arguments[2]) - std::time(nullptr);
    else if (arguments[1] == std::string_view("--maintenance")) maintainedUntil = TimeOf(arguments[2]);
    else if (arguments[1] == std::string_view("--days")) days = std::atoi(arguments[2]);
    else days = 0;
  }
  if (count < 3 || days < 1)
    return std::fprintf(stderr, "server [--now TIME] [--days COUNT] [--maintenance TIME] FOLDER PROGRAM...\n"), 2;
  const std::string fresh = PrepareFreshMachine(count, arguments);
  constexpr int port = 25115;  // the game keeps pictures by their addresses, so the port should stay the same
  Server server(port);
  AddResources(server, arguments[1]);
  ::setenv("GOSEN_SERVER", server.Address().c_str(), 0);  // an address that is already set is kept

  const pid_t child = Begin(arguments + 2);
  std::signal(SIGINT, SIG_IGN);  // Ctrl-C also reaches the program, which ends the server
  const std::shared_ptr<Game> game = AddGame(server, arguments[1], ahead);
  if (game) game->maintainedUntil = maintainedUntil;
  AddPages(server, TextOf("pages"), game);
  server.Start();
  int result = WaitFor(child);
  while (!result && --days) {
    ahead += 24 * 3600;
    result = WaitFor(Begin(arguments + 2));
  }
  std::fflush(nullptr);
  std::error_code ignored;
  if (!fresh.empty()) std::filesystem::remove_all(fresh, ignored);
  ::_exit(result);  // does not wait for open connections
}
