#include "game/resources/crypted_value.h"

#include <random>

namespace Live::CryptedValue {
std::string cryptString(std::string_view text, int number) {
  static std::minstd_rand random{std::random_device()()};
  const auto seed = uint8_t(number ? number : std::uniform_int_distribution(1, 127)(random));
  std::string digits;
  digits.reserve(2 * text.size() + 2);
  const auto add = [&](uint8_t byte) {
    digits += "0123456789abcdef"[byte >> 4];
    digits += "0123456789abcdef"[byte & 15];
  };
  uint8_t last = seed;
  for (const char c : text) add(last ^= uint8_t(c));
  add(seed);
  return digits;
}

static uint8_t DigitOf(char c) { return uint8_t(c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10); }
std::string decryptString(std::string_view crypted) {
  std::string text;
  if (crypted.size() < 2) return text;
  const auto byte = [&](size_t i) { return uint8_t(DigitOf(crypted[2 * i]) << 4 | DigitOf(crypted[2 * i + 1])); };
  const size_t count = crypted.size() / 2 - 1;
  text.resize(count);
  uint8_t last = byte(count);
  for (size_t i = 0; i < count; ++i) text[i] = char(last ^ byte(i)), last = byte(i);
  return text;
}

void XORLenZebra(std::string& bytes) {
  const size_t period = bytes.size() % 61 + 7;
  uint8_t mask = 0xa7;
  for (size_t from = 1; from < bytes.size();) {
    const size_t next = std::min(bytes.size(), (from / period + 1) * period);  // this byte is not changed
    for (; from < next; ++from) bytes[from] = char(uint8_t(bytes[from]) ^ mask);
    mask = uint8_t(~mask);
    ++from;
  }
}
void XORLenCustom(std::string& bytes) {
  const size_t rest = bytes.size() % 31, period = rest ? rest : 17;
  auto mask = uint8_t(period);
  for (size_t i = 1; i < bytes.size(); ++i) {
    if (i % period) bytes[i] = char(uint8_t(bytes[i]) ^ mask);
    else mask = uint8_t(bytes[i]);  // this byte is not changed
  }
}
}  // namespace Live::CryptedValue
