// Ciphers as the game's files and servers speak them: AES with a key text of 16 characters, whose bytes are taken from
// the last to the first, in CBC mode. It hides, but does not notice changes. Any thread; failures are exceptions.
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
std::string ConvertByte(T) = delete;  // nobody has agreed how others look

std::string EncryptBytes(std::string_view bytes, std::string_view key, std::string_view iv);
template <class T> std::string Encrypt(const T& data, std::string_view key, std::string_view iv) {
  return EncryptBytes(ConvertByte(data), key, iv);
}
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view iv);

// With a random iv each time, which stands in front, as Base64.
std::string EncryptAutoIV(std::string_view bytes, std::string_view key);
std::string DecryptAutoIV(std::string_view base64, std::string_view key);
std::string DecryptAutoIVBytes(std::string_view bytes, std::string_view key);

// With an iv that follows from the key, as Base64: equal texts look equal.
std::string EncryptStr(std::string_view text, std::string_view key);
std::string DecryptStr(std::string_view base64, std::string_view key);
std::string CriptStrGenerateIV(std::string_view key);
std::string GenerateByteByStr(std::string_view text, int bits);

std::string ReverseBytes(std::string_view bytes);
void BitReverse(std::string& bytes);  // turns every bit over
}  // namespace VX::Common::CryptMisc
