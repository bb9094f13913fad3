#include "game/framework/crypt/key_system.h"

#include "engine/device.h"

namespace VX::Common {
KeySystemErrorCode KeySystem::Set(std::string_view key, std::string_view value) {
  return Device::SetSecret(key, value) ? KeySystemErrorCode::None : KeySystemErrorCode::IO;
}
KeySystemBindString KeySystem::Get(std::string_view key) {
  switch (Device::StateOfSecret(key)) {
    case SafeFile::State::Missing: return {{}, KeySystemErrorCode::ItemNotFound};
    case SafeFile::State::Whole: return {Device::GetSecret(key)};
    case SafeFile::State::Damaged: return {{}, KeySystemErrorCode::UnrecoverableKey};
    case SafeFile::State::Unreadable: break;
  }
  return {{}, KeySystemErrorCode::IO};
}
KeySystemErrorCode KeySystem::Delete(std::string_view key) {
  if (Device::StateOfSecret(key) == SafeFile::State::Missing) return KeySystemErrorCode::ItemNotFound;
  return Device::RemoveSecret(key) ? KeySystemErrorCode::None : KeySystemErrorCode::IO;
}
}  // namespace VX::Common
