// Counts memory allocations. Only works in the benchmarks.
#pragma once

#include <cstddef>

namespace engine {
extern size_t allocations;
}
