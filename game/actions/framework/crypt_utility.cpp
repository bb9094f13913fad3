#include "game/actions/framework/crypt_utility.h"

#include "engine/cipher.h"

namespace HXBase::Utility {
namespace CryptMisc = VX::Common::CryptMisc;

std::string CryptUtility::Encrypt(Bytes bytes, std::string_view key) {
  return bytes ? CryptMisc::EncryptAutoIV(*bytes, key) : "";
}
std::string CryptUtility::Decrypt(Bytes base64, std::string_view key) {
  return base64 ? CryptMisc::DecryptAutoIV(*base64, key) : "";
}
std::string CryptUtility::DecryptBytes(Bytes bytes, std::string_view key) {
  return bytes ? CryptMisc::DecryptAutoIVBytes(*bytes, key) : "";
}
std::string CryptUtility::EncryptWithEncodeUtf8(Bytes bytes, std::string_view key, std::string_view iv) {
  return bytes ? CryptMisc::EncryptBytes(*bytes, key, iv) : "";
}
std::string CryptUtility::DecryptSaveData(Bytes bytes, std::string_view key, std::string_view iv) {
  return bytes ? CryptMisc::Decrypt(*bytes, key, iv) : "";
}
std::string CryptUtility::GetSha1Hash(std::string_view text) { return Cipher::Sha1(text); }
std::string CryptUtility::GetMD5(std::string_view bytes) { return Cipher::Md5(bytes); }
}  // namespace HXBase::Utility
