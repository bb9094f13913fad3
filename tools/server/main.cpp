// server [--now TIME] [--days COUNT] [--maintenance TIME] [--seed NUMBER] FOLDER PROGRAM...: serves the packed files in
// FOLDER and the game server, starts the program, and ends with it. --now sets the clock of the game server:
// 2026-12-24T20:00. With --days the program is started again on each of the following days, until it fails. The game
// server is being maintained until the TIME of --maintenance. With the same --seed it draws the same again.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <span>
#include <thread>

#include "engine/assets.h"
#include "engine/date.h"
#include "engine/developer.h"
#include "engine/log.h"
#include "game/data/session/network_setting.h"
#include "game/framework/settings.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "tools/server/operator_log.h"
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

// Adds the game and its pages. False: the accounts cannot be opened, because the disk is full, for example. The packed
// files are served nevertheless.
static bool AddGame(Server& server, const GameSetup& setup, const std::string& pages, int64_t maintainedUntil) {
  std::shared_ptr<Game> game;
  try {
    game = server::AddGame(server, setup);
    game->maintainedUntil = maintainedUntil;
  } catch (...) {
    engine::LogException("there is no game server");
    server.Add("/api/", [](const Request&) {
      return server::Answer{.headers = {{Live::NetworkSetting::Result, std::to_string(int(Error::AccountsClosed))}}};
    });
  }
  AddPages(server, pages, game);
  return game != nullptr;
}

using Arguments = std::span<char* const>;
static bool Has(const Arguments& arguments, std::string_view option) {
  return std::ranges::find(arguments, option) != arguments.end();
}

// An automatic player who goes the game's main way begins on a fresh machine. Returns the folder of that, which is for
// this one time.
static std::string PrepareFreshMachine(const Arguments& arguments) {
  const auto has = [&](std::string_view option) { return Has(arguments, option); };
  if (!has("--autoplay") || has("--live") || has("--scene") || std::getenv("GOSEN_SAVED")) return {};
  std::string folder = (std::filesystem::temp_directory_path() / "gosen-XXXXXX").string();
  if (!::mkdtemp(folder.data())) return std::perror(folder.c_str()), std::exit(1), "";
  ::setenv("GOSEN_SAVED", (folder + "/").c_str(), 1);
  return folder;
}

static std::atomic<pid_t> program = 0;  // that runs
static void EndProgram(int) { ::kill(program, SIGTERM); }
static pid_t Begin(char** arguments) {
  const pid_t child = ::fork();
  if (child) return program = child;
  ::prctl(PR_SET_PDEATHSIG, SIGTERM);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, SIG_DFL);
  ::execvp(arguments[0], arguments);
  std::perror(arguments[0]);
  ::_exit(127);
}
static int WaitFor(pid_t child) {
  int status = 0;
  ::waitpid(child, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

// Serves until the program has ended on the last day, or has failed. Returns its result.
static int Serve(const char* folder, char** arguments, int days, int64_t from, int64_t maintainedUntil, bool isFast,
                 std::optional<uint64_t> seed) {
  static std::atomic<int64_t> ahead = 0;  // the game's clock is so many seconds ahead of that of the machine
  ahead = from;
  constexpr int port = 25115;  // the game keeps pictures by their addresses, so the port should stay the same
  Server server(port);
  AddResources(server, folder);
  ::setenv("GOSEN_SERVER", server.Address().c_str(), 0);  // an address that is already set is kept

  const pid_t child = Begin(arguments);
  std::signal(SIGINT, SIG_IGN);  // Ctrl-C also reaches the program, which ends the server
  for (const int signal : {SIGTERM, SIGHUP}) std::signal(signal, EndProgram);
  const GameSetup setup{.accounts = engine::Files::Saved("accounts"),
                        .master = folder + std::string("/") + Live::ResourceManagerLogic::masterDataFileName,
                        .payloadKey = VX::Settings::Get().payloadKey,
                        .news = TextOf("news"),
                        .banners = server.Address() + "banners/",
                        .maintenance = TextOf("maintenance"),
                        .headers = KeyHeaders(folder),
                        .now = [] { return std::time(nullptr) + ahead; },
                        .songClock = isFast ? std::function<double()>() : engine::SteadyTime,
                        .seed = seed};
  bool hasGame = AddGame(server, setup, TextOf("pages"), maintainedUntil);
  server.Start();
  engine::LogInfo("serving at {0}", server.Address());
  const std::jthread later([&, pages = TextOf("pages")](const std::stop_token& end) {
    std::mutex sleep;
    std::unique_lock sleeping(sleep);
    while (!hasGame) {
      std::condition_variable_any().wait_for(sleeping, end, std::chrono::seconds(10), [] { return false; });
      if (end.stop_requested()) return;
      hasGame = AddGame(server, setup, pages, maintainedUntil);
    }
  });
  int result = WaitFor(child);
  while (!result && --days) {
    ahead += 24 * 3600;
    result = WaitFor(Begin(arguments));
  }
  return result;
}

int main(int count, char** arguments) {
  OperatorLog::Install();
  int64_t ahead = 0, maintainedUntil = 0;
  int days = 1;
  std::optional<uint64_t> seed;
  for (; count > 2 && std::string_view(arguments[1]).starts_with("--"); arguments += 2, count -= 2) {
    if (arguments[1] == std::string_view("--now")) ahead = TimeOf(arguments[2]) - std::time(nullptr);
    else if (arguments[1] == std::string_view("--maintenance")) maintainedUntil = TimeOf(arguments[2]);
    else if (arguments[1] == std::string_view("--days")) days = std::atoi(arguments[2]);
    else if (arguments[1] == std::string_view("--seed")) seed = std::strtoull(arguments[2], nullptr, 10);
    else days = 0;
  }
  if (count < 3 || days < 1)
    return std::fprintf(stderr,
                        "server [--now TIME] [--days COUNT] [--maintenance TIME] [--seed NUMBER] FOLDER PROGRAM...\n"),
           2;
  const Arguments all(arguments, size_t(count));
  const std::string fresh = PrepareFreshMachine(all);
  const int result = Serve(arguments[1], arguments + 2, days, ahead, maintainedUntil, Has(all, "--headless"), seed);
  std::error_code ignored;
  if (!fresh.empty()) std::filesystem::remove_all(fresh, ignored);
  return result;
}
