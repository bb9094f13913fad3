// Fast hashes of values that are only compared while the program runs.
#pragma once

#include <cstdint>

namespace engine {
constexpr uint64_t Mix(uint64_t hash, uint64_t next) { return (hash ^ next) * 0x9e3779b97f4a7c15u + (hash >> 29); }
}  // namespace engine
