// Encrypts what goes to the game server and comes from it: AES-128 in CBC mode, with a random IV in front.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Live::ApiCrypt {
inline constexpr size_t keySize = 16;  // bytes

std::string EncryptAutoIV(std::string_view data, std::string_view cryptKey);
// None when the data is damaged or was encrypted with another key. Most, but not all, of such data is noticed.
std::optional<std::string> DecryptAutoIV(std::string_view data, std::string_view cryptKey);
}  // namespace Live::ApiCrypt
