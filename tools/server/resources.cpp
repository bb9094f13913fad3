#include "engine/fields.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/resources/resource_manager_logic.h"
#include "tools/server/server.h"

using Live::ResourceManagerLogic;

namespace server {
namespace {
struct Keys {
  std::string resourceDataKey, resourceDataHash, masterDataKey, masterDataHash;
  FIELDS(Keys, resourceDataKey, resourceDataHash, masterDataKey, masterDataHash)
};

// The list names the hash of every file, so its own is another one when any of them has changed.
Answer AnswerKeys(const std::string& folder) {
  using namespace VX::Common::HashMisc;
  const auto hashOf = [&](const std::string& name) {
    const std::string path = folder + "/" + name;
    return engine::Files::Exists(path) ? FileHash(Algorism::SHA1, path) : "";
  };
  Keys keys;
  keys.resourceDataHash = hashOf(ResourceManagerLogic::GetResourceSqliteFileName());
  if (keys.resourceDataHash.empty()) engine::Fail("nothing was packed into " + folder);
  keys.resourceDataKey = keys.resourceDataHash.substr(0, 16);
  keys.masterDataHash = hashOf(ResourceManagerLogic::masterDataFileName);
  keys.masterDataKey = keys.masterDataHash.substr(0, 16);
  return {.body = engine::ToJson(keys)};
}

// KEY/NAME. A game that runs since before a change still gets what has stayed.
Answer AnswerFile(const std::string& folder, const std::string& path) {
  const std::string name = path.substr(path.rfind('/') + 1);
  const bool isHash = name.size() == 40 && name.find_first_not_of("0123456789abcdef") == name.npos;
  if (!isHash && name != ResourceManagerLogic::masterDataFileName) return {.status = 404};
  if (!engine::Files::Exists(folder + "/" + name)) return {.status = 404};
  return {.body = engine::Files::Read(folder + "/" + name).value()};
}
}  // namespace

void AddResources(Server& server, std::string folder) {
  server.Add("/keys", [=](const Request&) { return AnswerKeys(folder); });
  server.Add("/resource/", [=](const Request& request) { return AnswerFile(folder, request.rest); });
}
}  // namespace server
