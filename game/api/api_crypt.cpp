#include "game/api/api_crypt.h"

#include <exception>

#include "engine/cipher.h"

namespace Live {
using namespace engine;
static constexpr size_t kIvSize = 16;

std::string ApiCrypt::EncryptAutoIV(std::string_view data, std::string_view cryptKey) {
  const std::string iv = Cipher::Random(kIvSize);
  return iv + Cipher::Encrypt(data, cryptKey, iv);
}
std::optional<std::string> ApiCrypt::DecryptAutoIV(std::string_view data, std::string_view cryptKey) {
  if (data.size() <= kIvSize) return {};
  try {
    return Cipher::Decrypt(data.substr(kIvSize), cryptKey, data.substr(0, kIvSize));
  } catch (const std::exception&) {
    return {};
  }
}
}  // namespace Live
