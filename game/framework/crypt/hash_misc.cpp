#include "game/framework/crypt/hash_misc.h"

#include "engine/cipher.h"
#include "engine/log.h"

namespace VX::Common {
std::string HashMisc::StrHash(Algorism algorism, std::string_view text) {
  return algorism == Algorism::SHA1 ? Cipher::Sha1(text) : Cipher::Md5(text);
}
std::string HashMisc::FileHash(Algorism algorism, const std::string& path) try {
  return algorism == Algorism::SHA1 ? Cipher::Sha1OfFile(path) : Cipher::Md5OfFile(path);
} catch (...) {
  LogException("FileHash");
  return {};
}
}  // namespace VX::Common
