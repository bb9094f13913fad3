// CRC-16 with the polynomial 0x1021, the highest bit first. Begun with 0 it is known as XMODEM, with 0xFFFF as CCITT.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Live {
class Crc16 {
 public:
  constexpr explicit Crc16(uint16_t initialValue) : initialValue_(initialValue) {}

  constexpr uint16_t ComputeChecksum(std::string_view bytes) const {
    uint16_t crc = initialValue_;
    for (const char byte : bytes) crc = uint16_t(crc << 8 ^ table[size_t(crc >> 8 ^ uint8_t(byte))]);
    return crc;
  }
  constexpr std::array<uint8_t, 2> ComputeChecksumBytes(std::string_view bytes) const {  // the low one first
    const uint16_t crc = ComputeChecksum(bytes);
    return {uint8_t(crc), uint8_t(crc >> 8)};
  }

 private:
  static constexpr std::array<uint16_t, 256> table = [] {
    std::array<uint16_t, 256> made{};
    for (size_t i = 0; i < made.size(); ++i) {
      uint16_t crc = uint16_t(i << 8);
      for (int bit = 0; bit < 8; ++bit) crc = uint16_t(crc & 0x8000 ? crc << 1 ^ 0x1021 : crc << 1);
      made[i] = crc;
    }
    return made;
  }();
  uint16_t initialValue_;
};
static_assert(Crc16(0).ComputeChecksum("123456789") == 0x31C3 && Crc16(0xFFFF).ComputeChecksum("123456789") == 0x29B1);
static_assert(Crc16(0).ComputeChecksumBytes("123456789") == std::array<uint8_t, 2>{0xC3, 0x31});
}  // namespace Live
