// Fast hashes of values that are only compared while the program runs.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace engine {
constexpr uint64_t Mix(uint64_t hash, uint64_t next) { return (hash ^ next) * 0x9e3779b97f4a7c15u + (hash >> 29); }
template <class T> uint64_t HashOfValues(std::span<const T> values) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(values.data()), values.size_bytes()});
}
}  // namespace engine
