#include "game/data/session/connection.h"

#include "engine/log.h"
#include "game/data/session/network_setting.h"

namespace Live {
std::string Connection::ApiBaseUrl() const { return NetworkSetting::ApiBaseUrl(); }
std::string Connection::ResourceUrl() const {
  engine::Assert(!ResourceDataKey.empty(), "ResourceDataKeyを得る前に呼び出すのはNG");
  return NetworkSetting::ResourceUrl();
}
std::string Connection::MasterUrl() const { return NetworkSetting::MasterUrl(); }
}  // namespace Live
