#include "engine/render/textures/shared_page.h"

#include <algorithm>
#include <cstring>

#include "engine/render/draw.h"
#include "engine/render/textures/texture.h"

namespace engine {
namespace {
constexpr int kSide = 2048, kLargest = 512;
constexpr int kLevels = 3, kEdge = 1 << (kLevels - 1);  // one pixel in the smallest level

struct Span {
  int begin, end;
};
struct Shelf : Span {
  std::vector<Span> cells;
};
struct Page {
  Own<Texture> texture;
  std::vector<Shelf> shelves;
};
std::vector<Page>& Pages() {
  static auto& pages = *new std::vector<Page>;
  return pages;
}

// Inserts an element into the first sufficient gap of a sorted list. Null: there is none.
template <class T> T* Insert(std::vector<T>& all, int size) {
  int begin = 0;
  auto next = all.begin();
  for (; next != all.end() && next->begin - begin < size; ++next) begin = next->end;
  if (begin + size > kSide) return nullptr;
  T made{};
  made.begin = begin;
  made.end = begin + size;
  return &*all.insert(next, made);
}
template <class T> auto Find(std::vector<T>& all, int begin) { return std::ranges::find(all, begin, &T::begin); }

int RoundUp(int size, int unit) { return (size + unit - 1) / unit * unit; }
}  // namespace

bool PlaceOnPage::Suits(int width, int height, Pixels format, int levels) {
  return std::max(width, height) <= kLargest && format == Pixels::Rgba8 && levels >= kLevels;
}

PlaceOnPage::PlaceOnPage(int width, int height, std::span<const std::byte> pixels) : width_(width), height_(height) {
  const int wide = RoundUp(width + 2 * kEdge, kEdge), high = RoundUp(height + 2 * kEdge, 4 * kEdge);
  const auto take = [&](Page& its) {
    Shelf* shelf = nullptr;
    Span* cell = nullptr;
    for (size_t i = 0; i < its.shelves.size() && !cell; ++i) {
      shelf = &its.shelves[i];
      if (shelf->end - shelf->begin == high) cell = Insert(shelf->cells, wide);
    }
    if (!cell && (shelf = Insert(its.shelves, high))) cell = Insert(shelf->cells, wide);
    if (!cell) return false;
    page = its.texture;
    x_ = cell->begin;
    y_ = shelf->begin;
    return true;
  };
  if (std::ranges::none_of(Pages(), take))
    take(Pages().emplace_back(Own(TextureOnGpu::MakeEmpty(kSide, kSide, Pixels::Rgba8, kLevels))));
  scale = vec2(width, height) / float(kSide);
  shift = vec2(x_ + kEdge, y_ + kEdge) / float(kSide);

  TextureOnGpu::ToRead(*page);
  static std::vector<uint32_t> cell;
  const std::byte* from = pixels.data();
  for (int level = 0; level < kLevels; ++level) {
    const int w = std::max(1, width >> level), h = std::max(1, height >> level), edge = kEdge >> level;
    const int cellWidth = wide >> level, cellHeight = high >> level;
    cell.resize(size_t(cellWidth) * size_t(cellHeight));
    for (int y = 0; y < cellHeight; ++y) {
      uint32_t* row = &cell[size_t(y) * size_t(cellWidth)];
      std::memcpy(row + edge, from + size_t(Clamp(y - edge, 0, h - 1)) * size_t(w) * 4, size_t(w) * 4);
      std::fill(row, row + edge, row[edge]);
      std::fill(row + edge + w, row + cellWidth, row[edge + w - 1]);
    }
    TextureOnGpu::Of(*page).Write(level, x_ >> level, y_ >> level, cellWidth, cellHeight,
                                  reinterpret_cast<const std::byte*>(cell.data()));
    from += size_t(w) * size_t(h) * 4;
  }
}

PlaceOnPage::~PlaceOnPage() {
  const auto its = std::ranges::find(Pages(), page, [](const Page& p) { return Ref<Texture>(p.texture); });
  const auto shelf = Find(its->shelves, y_);
  shelf->cells.erase(Find(shelf->cells, x_));
  if (shelf->cells.empty()) its->shelves.erase(shelf);
  if (its->shelves.empty() && Pages().size() > 1) Pages().erase(its);
}

void PlaceOnPage::CopyTo(unsigned name) const {
  GLuint framebuffer = 0;
  gl.GenFramebuffers(1, &framebuffer);
  gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, TextureOnGpu::ToRead(*page), 0);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, name);
  gl.CopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x_ + kEdge, y_ + kEdge, width_, height_);
  gl.GenerateMipmap(GL_TEXTURE_2D);
  gl.DeleteFramebuffers(1, &framebuffer);
  TextureOnGpu::ForgetBindings();
  Drawing::ForgetTarget();
}
}  // namespace engine
