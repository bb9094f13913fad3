#include "game/devtools/server_select.h"

#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include "engine/files.h"
#include "engine/log.h"
#include "game/framework/settings.h"

namespace Live {
static constexpr std::string_view folder = "servers/";

std::vector<ServerSelect::Server> ServerSelect::Read(std::string_view list) {
  std::vector<Server> servers;
  std::istringstream in{std::string(list)};
  for (std::string entry; in >> entry;) {
    const size_t sign = entry.find('=');
    const std::string name = entry.substr(0, sign);
    const bool isName = !name.empty() && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c); });
    if (Assert(isName && sign != entry.npos, "GOSEN_SERVERS has an entry that is not NAME=ADDRESS: {0}", entry))
      servers.push_back({name, entry.substr(sign + 1)});
  }
  return servers;
}
std::string ServerSelect::FolderFor(std::string_view name, std::string saved) {
  const size_t own = saved.rfind(folder);  // the present server has been chosen in the same way
  if (own != saved.npos && saved.find('/', own + folder.size()) == saved.size() - 1) saved.resize(own);
  return saved + std::string(folder) + std::string(name) + "/";
}

static void StartAgain(const ServerSelect::Server& server) {
  std::ifstream file("/proc/self/cmdline", std::ios::binary);
  std::vector<std::string> words;
  for (std::string word; std::getline(file, word, '\0');) words.push_back(word);
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  setenv("GOSEN_SERVER", server.address.c_str(), true);
  setenv("GOSEN_SAVED", ServerSelect::FolderFor(server.name, Files::Saved("")).c_str(), true);
  execv("/proc/self/exe", arguments.data());
  LogError("the program cannot start again");
}

std::vector<DebugRow> ServerSelect::Rows() {
  std::vector<DebugRow> rows{{"Now: " + VX::Settings::Get().server}};
  const char* list = std::getenv("GOSEN_SERVERS");
  if (!list) rows.push_back({"GOSEN_SERVERS=\"NAME=ADDRESS ...\" lists others"});
  for (const Server& server : Read(list ? list : ""))
    rows.push_back({server.name + "  " + server.address, [=] { StartAgain(server); }});
  return rows;
}
}  // namespace Live
