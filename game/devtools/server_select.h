// Lets developers choose a game server. The environment variable GOSEN_SERVERS has the list:
//
//   GOSEN_SERVERS="local=http://127.0.0.1:8040/ trial=https://trial.example/" ./run --tools
//
// The program starts again with the chosen one. Each server has a folder of its own for what the game saves, so that
// no account is lost.
#pragma once

#include "game/devtools/debug_menu.h"

namespace Live::ServerSelect {
struct Server {
  std::string name, address;
  bool operator==(const Server&) const = default;
};
std::vector<Server> Read(std::string_view list);                  // without those whose name cannot be a folder's
std::string FolderFor(std::string_view name, std::string saved);  // `saved`: the present folder
std::vector<DebugRow> Rows();
}  // namespace Live::ServerSelect
