// The ciphers of CryptMisc with optional input, and hashes.
#pragma once

#include <optional>

#include "game/framework/crypt/crypt_misc.h"

namespace HXBase::Utility::CryptUtility {
using Bytes = std::optional<std::string_view>;
using VX::Common::CryptMisc::ReverseBytes;

// Base64 of a random IV and the encrypted bytes. No input gives an empty text.
std::string Encrypt(Bytes bytes, std::string_view key);
std::string Decrypt(Bytes base64, std::string_view key);
std::string DecryptBytes(Bytes bytes, std::string_view key);  // the same without Base64

// With the given IV and without Base64.
std::string EncryptWithEncodeUtf8(Bytes bytes, std::string_view key, std::string_view iv);
std::string DecryptSaveData(Bytes bytes, std::string_view key, std::string_view iv);

std::string GetSha1Hash(std::string_view text);
std::string GetMD5(std::string_view bytes);
}  // namespace HXBase::Utility::CryptUtility
