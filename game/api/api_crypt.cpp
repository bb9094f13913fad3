#include "game/api/api_crypt.h"

#include <exception>

#include "engine/cipher.h"

namespace Live {
using namespace engine;
static constexpr size_t kIvSize = 16;

std::string ApiCrypt::EncryptAutoIV(std::string_view data, std::string_view cryptKey) {
  return Cipher::Encrypt(data, cryptKey);
}
std::optional<std::string> ApiCrypt::DecryptAutoIV(std::string_view data, std::string_view cryptKey) try {
  return Cipher::Decrypt(data, cryptKey);
} catch (const std::exception&) {
  return {};
}
std::string ApiCrypt::EncryptAutoIVText(std::string_view text, std::string_view cryptKey) {
  return Cipher::ToBase64(EncryptAutoIV(text, cryptKey));
}
std::optional<std::string> ApiCrypt::DecryptAutoIVText(std::string_view base64, std::string_view cryptKey) try {
  return DecryptAutoIV(Cipher::FromBase64(base64), cryptKey);
} catch (const std::exception&) {
  return {};
}

std::string ApiCrypt::EncryptStr(std::string_view data, std::string_view cryptKey) {
  return Cipher::ToBase64(Cipher::Encrypt(data, cryptKey, CryptStrGenerateIV(cryptKey)));
}
std::optional<std::string> ApiCrypt::DecryptStr(std::string_view base64, std::string_view cryptKey) try {
  return DecryptAutoIV(CryptStrGenerateIV(cryptKey) + Cipher::FromBase64(base64), cryptKey);
} catch (const std::exception&) {
  return {};
}
std::string ApiCrypt::CryptStrGenerateIV(std::string_view cryptKey) { return GenerateByteByStr(cryptKey, 8 * kIvSize); }
std::string ApiCrypt::GenerateByteByStr(std::string_view text, int bits) {
  std::string salt(text.substr(0, kIvSize));
  salt.resize(kIvSize);
  return Cipher::Derive(text, salt, 11, size_t(bits / 8));
}
}  // namespace Live
