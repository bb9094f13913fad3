// A texture atlas that is filled at run time, so that canvases can draw many small pictures with one draw call.
//
// It is for pictures with a file of their own, like those of cards, songs and prizes. Such a texture stays in main
// memory until it is drawn. If a canvas draws it first, with the standard material, it is copied to a page of the
// atlas. If anything else reads it, it gets an OpenGL texture of its own. Its users do not notice the difference.
//
// New pictures reuse the cells of old ones. This makes scrolling through long lists smooth, because allocating texture
// memory is slow. The edge of each picture is repeated around it, so that filtering and the page's two mipmap levels
// never mix neighbours.
#pragma once

#include <span>

#include "engine/material.h"

namespace engine {
struct TextureOnGpu;

class PlaceOnPage {
 public:
  static constexpr int kLevels = 3;                                     // of a page
  static bool Suits(int width, int height, Pixels format, int levels);  // whether such a picture can be on a page

  // Pictures on pages that are mostly empty get textures of their own, and the pages are freed. False: it takes further
  // calls, which should be in later frames.
  static bool LeaveSparsePages();

  PlaceOnPage(TextureOnGpu& picture, std::span<const std::byte> pixels);  // all mipmap levels
  PlaceOnPage(const PlaceOnPage&) = delete;
  ~PlaceOnPage();
  // Counts up when pictures have left their places. What has been built with these has to be built anew then.
  inline static uint32_t changes = 1;

  void CopyTo(unsigned name) const;  // to an OpenGL texture of the same size

  Ref<Texture> page;
  vec2 scale{1}, shift{0};  // converts the uv of the picture to those of the page

 private:
  TextureOnGpu& picture_;
  int x_ = 0, y_ = 0;  // of its cell
};
}  // namespace engine
