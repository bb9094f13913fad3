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
std::string ApiCrypt::EncryptAutoIVText(std::string_view text, std::string_view cryptKey) {
  return Cipher::ToBase64(EncryptAutoIV(text, cryptKey));
}
std::optional<std::string> ApiCrypt::DecryptAutoIVText(std::string_view base64, std::string_view cryptKey) try {
  return DecryptAutoIV(Cipher::FromBase64(base64), cryptKey);
} catch (const std::exception&) {
  return {};
}
}  // namespace Live
