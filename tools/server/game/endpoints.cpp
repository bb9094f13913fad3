#include "tools/server/game/endpoints.h"

namespace server {
static std::map<std::string_view, EndpointCall>& All() {
  static std::map<std::string_view, EndpointCall> all;
  return all;
}
const EndpointCall* Endpoints::Find(std::string_view path) {
  const auto found = All().find(path);
  return found == All().end() ? nullptr : &found->second;
}
void Endpoints::Add(std::string_view path, EndpointCall call) {
  if (!All().emplace(path, std::move(call)).second) Fail(Format("{0} is answered twice", path));
}
}  // namespace server
