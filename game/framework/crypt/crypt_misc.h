// The cipher of the game's files and servers: AES in CBC mode, with the 16 characters of the key in reverse order. It
// does not detect changed data. The functions may be called on any thread; failures are exceptions.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "game/framework/words.h"

namespace VX::Common::CryptMisc {
// Numbers give their four bytes, the lowest first; texts and bytes stay as they are.
std::string ConvertByte(int32_t value);
std::string ConvertByte(float value);
inline std::string ConvertByte(std::string_view bytes) { return std::string(bytes); }
template <class T>
  requires(std::is_arithmetic_v<T>)
std::string ConvertByte(T) = delete;  // other types have no agreed byte order

std::string EncryptBytes(std::string_view bytes, std::string_view key, std::string_view iv);
template <class T> std::string Encrypt(const T& data, std::string_view key, std::string_view iv) {
  return EncryptBytes(ConvertByte(data), key, iv);
}
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view iv);

// Base64 of a random IV and the encrypted bytes.
std::string EncryptAutoIV(std::string_view bytes, std::string_view key);
std::string DecryptAutoIV(std::string_view base64, std::string_view key);
std::string DecryptAutoIVBytes(std::string_view bytes, std::string_view key);

// Base64 with an IV that is derived from the key, so that equal texts give equal results.
std::string EncryptStr(std::string_view text, std::string_view key);
std::string DecryptStr(std::string_view base64, std::string_view key);
std::string CryptStrGenerateIV(std::string_view key);
std::string GenerateByteByStr(std::string_view text, int bits);

std::string ReverseBytes(std::string_view bytes);
void BitReverse(std::string& bytes);  // inverts every bit
}  // namespace VX::Common::CryptMisc
