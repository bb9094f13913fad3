// How often memory has been asked for. For benchmarks: no other program counts it.
#pragma once

#include <cstddef>

namespace engine {
extern size_t allocations;
}
