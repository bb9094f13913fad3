#include "game/resources/loading/resource_manager_logic_base.h"

#include "engine/job.h"
#include "game/framework/crypt/hash_misc.h"

namespace VX {
Task VX_ResourceManagerLogicBase::ValidFile(ServerAssetData file, std::function<void(bool isValid)> done) {
  if (fileConsistencyCheckCache_[file.key] != file.hash) {
    Answer<std::string> hash;
    InBackground(
        this,
        [path = GetLocalFilePath(file.key)] {
          return Common::HashMisc::FileHash(Common::HashMisc::Algorithm::SHA1, path);
        },
        std::function<void(std::string)>(hash));
    if (co_await hash != file.hash) co_return done(false);
    SetValid(file);
  }
  done(true);
}
}  // namespace VX
