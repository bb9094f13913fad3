// Secrets that are kept on the device, encrypted with a key of the device. Main thread only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/framework/words.h"

namespace VX::Common {
enum class KeySystemErrorCode {
  None = 0,
  Unknown = -1,
  IO = 1,
  KeyStore = 2,
  Cert = 3,
  NoSuchAlgorithm = 4,
  NoSuchProvider = 5,
  InvalidAlgorithmParam = 6,
  BadPadding = 7,
  IllegalBlockSize = 8,
  NoSuchPadding = 9,
  InvalidKey = 10,
  UnrecoverableKey = 11,
  Decode = 12,
  ItemNotFound = 1000,
};
struct KeySystemBindString {
  std::optional<std::string> result;
  KeySystemErrorCode errorCode = KeySystemErrorCode::None;
};
struct KeySystemBindBool {
  bool result = false;
  KeySystemErrorCode errorCode = KeySystemErrorCode::None;
};

namespace KeySystem {
KeySystemErrorCode Set(std::string_view key, std::string_view value);
KeySystemBindString Get(std::string_view key);
KeySystemErrorCode Delete(std::string_view key);
// Refuses: the id by which the servers know the player's account is among the secrets.
constexpr KeySystemBindBool DeleteAll() { return {false, KeySystemErrorCode::Unknown}; }
}  // namespace KeySystem
}  // namespace VX::Common
