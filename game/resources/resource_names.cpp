#include "engine/format.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/utility/string_utility.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/resource_host.h"

namespace Live {
using VX::Common::HashMisc::Algorithm;
static constexpr std::string_view languageTip = "ja/", platformTip = "Android/";  // the same for all players

std::string ResourceManagerLogic::GetFileName(std::string_view path) {
  return VX::Common::HashMisc::StrHash(Algorithm::SHA1, HXBase::Utility::StringUtility::ToLower(path));
}
std::string ResourceManagerLogic::GetResourceUrlFileName(const std::string& assetKey) {
  const bool isForAll = assetKey.starts_with("common") || assetKey.starts_with("by_platform");
  return GetFileName(isForAll ? "/" + assetKey : Format("/{0}{1}{2}", languageTip, platformTip, assetKey));
}
std::string ResourceManagerLogic::GetResourceSqliteFileName() { return GetFileName(Format("/{0}a.db", languageTip)); }

std::string ResourceManagerLogic::GetResourceUrlBy(const std::string& assetKey) {
  return resourceHost->ResourceUrl() + GetResourceUrlFileName(assetKey);
}
std::string ResourceManagerLogic::GetResourceSqliteDatabaseUrl() {
  return resourceHost->ResourceUrl() + GetResourceSqliteFileName();
}
std::string ResourceManagerLogic::GetMasterDataSqliteDatabaseUrl() {
  return resourceHost->MasterUrl() + masterDataFileName;
}
}  // namespace Live
