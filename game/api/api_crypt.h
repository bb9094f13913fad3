// Encrypts the messages between the game and its server: AES-128 in CBC mode, preceded by a random IV.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Live::ApiCrypt {
inline constexpr size_t keySize = 16;  // bytes

std::string EncryptAutoIV(std::string_view data, std::string_view cryptKey);
// Returns nothing if the data is damaged or has another key. This check detects most errors, but not all.
std::optional<std::string> DecryptAutoIV(std::string_view data, std::string_view cryptKey);
// The same with the encrypted data in Base64.
std::string EncryptAutoIVText(std::string_view text, std::string_view cryptKey);
std::optional<std::string> DecryptAutoIVText(std::string_view base64, std::string_view cryptKey);

// Base64 with an IV that is derived from the key, so that equal texts give equal results.
std::string EncryptStr(std::string_view data, std::string_view cryptKey);
std::optional<std::string> DecryptStr(std::string_view base64, std::string_view cryptKey);
std::string CryptStrGenerateIV(std::string_view cryptKey);
std::string GenerateByteByStr(std::string_view text, int bits);
}  // namespace Live::ApiCrypt
