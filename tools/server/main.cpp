// server [--now TIME] FOLDER PROGRAM...: serves the packed files in FOLDER and the game server, starts the program, and
// ends with it. --now sets the clock of the game server: 2026-12-24T20:00.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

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

// The difference between the game's clock and that of the machine, in seconds.
static int64_t Ahead(const char* time) {
  const auto date = engine::Date::Parse(time, kZone);
  if (!date) std::fprintf(stderr, "%s is no time\n", time), std::exit(2);
  return date->seconds - std::time(nullptr);
}

static std::string TextOf(const char* name) {
  const auto file = engine::BuiltIn<engine::TextFile>(name);
  return file ? file->text : "";
}

static std::shared_ptr<Game> AddGame(Server& server, const std::string& folder, int64_t ahead) {
  try {
    return server::AddGame(server, {.accounts = engine::Files::Saved("accounts"),
                                    .master = folder + "/" + Live::ResourceManagerLogic::masterDataFileName,
                                    .payloadKey = VX::Settings::Get().payloadKey,
                                    .news = TextOf("news"),
                                    .banners = server.Address() + "banners/",
                                    .headers = KeyHeaders(folder),
                                    .now = [=] { return std::time(nullptr) + ahead; }});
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

int main(int count, char** arguments) {
  int64_t ahead = 0;
  if (count > 2 && arguments[1] == std::string("--now")) {
    ahead = Ahead(arguments[2]);
    arguments += 2;
    count -= 2;
  }
  if (count < 3) return std::fprintf(stderr, "server [--now TIME] FOLDER PROGRAM...\n"), 2;
  const std::string fresh = PrepareFreshMachine(count, arguments);
  constexpr int port = 25115;  // the game keeps pictures by their addresses, so the port should stay the same
  Server server(port);
  AddResources(server, arguments[1]);
  ::setenv("GOSEN_SERVER", server.Address().c_str(), 0);  // an address that is already set is kept

  const pid_t child = ::fork();
  if (!child) {
    ::prctl(PR_SET_PDEATHSIG, SIGTERM);
    ::execvp(arguments[2], arguments + 2);
    std::perror(arguments[2]);
    ::_exit(127);
  }
  std::signal(SIGINT, SIG_IGN);  // Ctrl-C also reaches the program, which ends the server
  AddPages(server, TextOf("pages"), AddGame(server, arguments[1], ahead));
  server.Start();
  int status = 0;
  ::waitpid(child, &status, 0);
  std::fflush(nullptr);
  std::error_code ignored;
  if (!fresh.empty()) std::filesystem::remove_all(fresh, ignored);
  ::_exit(WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status));  // does not wait for open connections
}
