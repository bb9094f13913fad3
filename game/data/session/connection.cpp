#include "game/data/session/connection.h"

#include "engine/log.h"
#include "game/data/session/network_setting.h"

namespace Live {
std::string Connection::ApiBaseUrl() const { return NetworkSetting::ApiBaseUrl(); }
std::string Connection::ResourceUrl() const {
  engine::Assert(!ResourceDataKey.empty(), "the address of the resources is not known before the first answer");
  return NetworkSetting::ResourceUrl();
}
std::string Connection::MasterUrl() const { return NetworkSetting::MasterUrl(); }
}  // namespace Live
