#include "tools/server/game/endpoints.h"

namespace server {
static std::map<std::string_view, Endpoints::Call>& All() {
  static std::map<std::string_view, Endpoints::Call> all;
  return all;
}
const Endpoints::Call* Endpoints::Find(std::string_view path) {
  const auto found = All().find(path);
  return found == All().end() ? nullptr : &found->second;
}
void Endpoints::Add(std::string_view path, Call call) {
  if (!All().emplace(path, std::move(call)).second) Fail(Format("{0} is answered twice", path));
}
}  // namespace server
