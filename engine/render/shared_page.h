// Small pictures lie together on large textures, so that a canvas draws many of them in one batch.
//
// What comes in files of its own, like the pictures of cards, songs and prizes, would else need a draw call each. Such
// a texture waits in memory until it is drawn. Where a canvas does so first, with its usual material, it is copied onto
// a page; its users still see a texture of its own size. Whoever else reads it, as a material of its own does, gets a
// copy under a name of its own. New pictures take the places of old ones, so that lists that load while they move need
// no new memory from the driver, which is what takes long there.
//
// Round each picture lie copies of its edge: filters, and the page's two smaller levels, never mix it with its
// neighbours.
#pragma once

#include <span>

#include "engine/material.h"

namespace engine {
class PlaceOnPage {
 public:
  static bool Suits(int width, int height, Pixels format, int levels);

  PlaceOnPage(int width, int height, std::span<const std::byte> pixels);  // with all levels
  PlaceOnPage(const PlaceOnPage&) = delete;
  ~PlaceOnPage();
  void CopyTo(unsigned name) const;  // a texture of its size

  Ref<Texture> page;
  vec2 scale{1}, shift{0};  // from its own uv to those of the page

 private:
  int width_, height_;
  int x_ = 0, y_ = 0;  // of its cell
};
}  // namespace engine
