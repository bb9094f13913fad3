#include "game/framework/crypt/key_system.h"

#include "engine/device.h"

namespace VX::Common {
KeySystemErrorCode KeySystem::Set(std::string_view key, std::string_view value) {
  return Device::SetSecret(key, value) ? KeySystemErrorCode::None : KeySystemErrorCode::IO;
}
KeySystemBindString KeySystem::Get(std::string_view key) {
  if (!Device::HasSecret(key)) return {{}, KeySystemErrorCode::ItemNotFound};
  const std::optional<std::string> value = Device::GetSecret(key);
  return {value, value ? KeySystemErrorCode::None : KeySystemErrorCode::UnrecoverableKey};
}
KeySystemErrorCode KeySystem::Delete(std::string_view key) {
  if (!Device::HasSecret(key)) return KeySystemErrorCode::ItemNotFound;
  return Device::RemoveSecret(key) ? KeySystemErrorCode::None : KeySystemErrorCode::IO;
}
}  // namespace VX::Common
