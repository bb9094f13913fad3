#include "game/framework/crypt/hash_misc.h"

#include "engine/cipher.h"
#include "engine/log.h"

namespace VX::Common {
std::string HashMisc::StrHash(Algorithm algorithm, std::string_view text) {
  return algorithm == Algorithm::SHA1 ? Cipher::Sha1(text) : Cipher::Md5(text);
}
std::string HashMisc::FileHash(Algorithm algorithm, const std::string& path) try {
  return algorithm == Algorithm::SHA1 ? Cipher::Sha1OfFile(path) : Cipher::Md5OfFile(path);
} catch (...) {
  LogException("FileHash");
  return {};
}
}  // namespace VX::Common
