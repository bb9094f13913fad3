// How the program's heap deals with the system's memory.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

namespace engine {
// For the whole program, before a graphics driver starts.
void PrepareHeap();

// While one exists, large blocks come from the system, and go back to it when they are freed. This is for textures:
// between them, the heap would keep holes of 50 MB.
class OwnBlocks {
 public:
  OwnBlocks();
  ~OwnBlocks();
  OwnBlocks(const OwnBlocks&) = delete;
};

// While one exists, new blocks of several pages come from the system, and go back to it when they are freed. A page of
// them takes no memory until something writes to it. This is for drivers, which spread a shader over many blocks and
// fill little of them.
class SparseBlocks {
 public:
  SparseBlocks();
  ~SparseBlocks();
  SparseBlocks(const SparseBlocks&) = delete;

 private:
  std::vector<std::span<std::byte>> others_;  // that are free in the heap, and would be used first
};
}  // namespace engine
