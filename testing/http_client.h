// For tests that speak to a server without the game.
#pragma once

#include <httplib.h>

#include "tools/server/server.h"

namespace server {
inline httplib::Client ClientOf(const Server& server) {
  const std::string address = server.Address();
  return httplib::Client(address.substr(0, address.size() - 1));  // it takes no slash at the end
}
}  // namespace server
