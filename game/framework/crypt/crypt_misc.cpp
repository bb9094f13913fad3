#include "game/framework/crypt/crypt_misc.h"

#include <cstring>

#include "engine/cipher.h"
#include "engine/log.h"

namespace VX::Common::CryptMisc {
namespace {
constexpr size_t kBlock = 16;

template <class T> std::string BytesOf(T value) {
  static_assert(sizeof value == 4 && __BYTE_ORDER__ == __ORDER_LITTLE_ENDIAN__);
  std::string bytes(sizeof value, 0);
  std::memcpy(bytes.data(), &value, sizeof value);
  return bytes;
}
void Check(std::string_view key, std::string_view iv) {
  Assert(key.size() == kBlock, "key length supported 16 num.");
  Assert(!iv.empty(), "iv is null.");
}
}  // namespace

std::string ConvertByte(int32_t value) { return BytesOf(value); }
std::string ConvertByte(float value) { return BytesOf(value); }

std::string EncryptBytes(std::string_view bytes, std::string_view key, std::string_view iv) {
  Check(key, iv);
  return Cipher::Encrypt(bytes, ReverseBytes(key), iv);
}
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view iv) {
  Check(key, iv);
  return Cipher::Decrypt(bytes, ReverseBytes(key), iv);
}

std::string EncryptAutoIV(std::string_view bytes, std::string_view key) {
  return Cipher::ToBase64(Cipher::Encrypt(bytes, ReverseBytes(key)));
}
std::string DecryptAutoIV(std::string_view base64, std::string_view key) {
  return DecryptAutoIVBytes(Cipher::FromBase64(base64), key);
}
std::string DecryptAutoIVBytes(std::string_view bytes, std::string_view key) {
  return bytes.size() <= kBlock ? "" : Cipher::Decrypt(bytes, ReverseBytes(key));
}

std::string EncryptStr(std::string_view text, std::string_view key) {
  return Cipher::ToBase64(EncryptBytes(text, key, CryptStrGenerateIV(key)));
}
std::string DecryptStr(std::string_view base64, std::string_view key) {
  return Decrypt(Cipher::FromBase64(base64), key, CryptStrGenerateIV(key));
}
std::string CryptStrGenerateIV(std::string_view key) { return GenerateByteByStr(key, 8 * kBlock); }
std::string GenerateByteByStr(std::string_view text, int bits) {
  if (text.size() < kBlock) Fail("a key text is too short");
  return Cipher::Derive(text, text.substr(0, kBlock), 11, size_t(bits / 8));
}

std::string ReverseBytes(std::string_view bytes) { return {bytes.rbegin(), bytes.rend()}; }
void BitReverse(std::string& bytes) {
  for (char& byte : bytes) byte = char(~byte);
}
}  // namespace VX::Common::CryptMisc
