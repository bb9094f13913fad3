// How much memory the program uses, and for which pictures.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/material.h"
#include "game/framework/words.h"

namespace Live::MemoryProfiler {
uint32_t GetUsePhysicsMemSize();  // megabytes of the process; 0 if the system does not tell
int64_t UseMemorySize();          // bytes that the program has allocated, without those of the graphics driver
struct StorageInfo {              // of the disk with the saved files, in megabytes
  float fullSize = 0, freeSize = 0;
};
StorageInfo GetStorageInfo();

struct TextureDetails {
  Ref<Texture> texture;
  std::string user;  // the name of an object that shows it
  int users = 0;
};
// All loaded pictures, the largest first, with the widgets and renderers that show them. `withHidden` counts those of
// hidden objects, too. This is slow.
std::vector<TextureDetails> CheckTexture2d(bool withHidden = false);
size_t GetMemorySize(const std::vector<Ref<GameObject>>& objects);  // bytes of those on and below these objects
struct MaterialDetails {
  Ref<Material> material;
  std::string user;
  int users = 0;
};
std::vector<MaterialDetails> CheckMaterials();  // the same for materials, those with the most users first
}  // namespace Live::MemoryProfiler
