// How the program's heap deals with the system's memory.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

namespace engine {
// For the whole program, before a graphics driver starts.
void PrepareHeap();

// While one exists, blocks of at least this size come from the system if the heap has no free one, and go back to it
// when they are freed. This is for textures and files that are being read: between them, the heap would keep holes of
// 50 MB.
class BlocksFromSystem {
 public:
  explicit BlocksFromSystem(size_t smallest = 1 << 20);
  ~BlocksFromSystem();
  BlocksFromSystem(const BlocksFromSystem&) = delete;

 private:
  size_t smallest_;
};

// Takes all free blocks of at least this size out of the heap, and gives them back at the end. Until then, new blocks
// of this size come from the system. A page of those takes no memory until something writes to it, which is good for
// drivers that spread a shader over many blocks and fill little of them.
class FreeBlocks {
 public:
  explicit FreeBlocks(size_t smallest);
  ~FreeBlocks();
  FreeBlocks(const FreeBlocks&) = delete;

  std::vector<std::span<std::byte>> all;

 private:
  BlocksFromSystem others_;
};
}  // namespace engine
