#include "engine/render/textures/shared_page.h"

#include <algorithm>
#include <cstring>

#include "engine/core/long_frames.h"
#include "engine/loading_time.h"
#include "engine/render/draw.h"
#include "engine/render/textures/texture.h"

namespace engine {
namespace {
constexpr int kLargest = 512;
// Low pages, so that an empty one takes little memory: one of the largest pictures fits on it with its edge.
constexpr int kWide = 1024, kHigh = 544;
constexpr int kLevels = PlaceOnPage::kLevels, kEdge = 1 << (kLevels - 1);  // one pixel in the smallest level

struct Span {
  int begin, end;
};
struct Cell : Span {
  TextureOnGpu* picture;
};
struct CellRow : Span {
  std::vector<Cell> cells;
};
struct SharedPage {
  Own<Texture> texture;
  std::vector<CellRow> rows;
};
std::vector<SharedPage>& Pages() {
  static auto& pages = *new std::vector<SharedPage>;
  return pages;
}

// Inserts an element into the first sufficient gap of a sorted list. Null: there is none.
template <class T> T* Insert(std::vector<T>& all, int size, int room) {
  int begin = 0;
  auto next = all.begin();
  for (; next != all.end() && next->begin - begin < size; ++next) begin = next->end;
  if (begin + size > room) return nullptr;
  T made{};
  made.begin = begin;
  made.end = begin + size;
  return &*all.insert(next, made);
}
template <class T> auto Find(std::vector<T>& all, int begin) { return std::ranges::find(all, begin, &T::begin); }

SharedPage& AddPage() {
  SharedPage& page = Pages().emplace_back(Own(TextureOnGpu::MakeEmpty(kWide, kHigh, Pixels::Rgba8, kLevels)));
  TextureOnGpu::Of(*page.texture).MakeReadable();
  return page;
}
int RoundUp(int size, int unit) { return (size + unit - 1) / unit * unit; }
}  // namespace

bool PlaceOnPage::Suits(int width, int height, Pixels format, int levels) {
  return std::max(width, height) <= kLargest && format == Pixels::Rgba8 && levels >= kLevels;
}

bool PlaceOnPage::LeaveSparsePages() {
  std::vector<TextureOnGpu*> pictures;
  for (const SharedPage& page : Pages()) {
    int used = 0;
    for (const CellRow& row : page.rows)
      for (const Cell& cell : row.cells) used += (cell.end - cell.begin) * (row.end - row.begin);
    if (used > kWide * kHigh / 2) continue;
    for (const CellRow& row : page.rows)
      for (const Cell& cell : row.cells) pictures.push_back(cell.picture);
  }
  if (pictures.empty()) return true;
  LoadingTime time;
  size_t left = 0;
  const FramePart part("pictures that leave their page");
  do {
    pictures[left]->MakeReadable();
    pictures[left]->place = nullptr;
  } while (++left < pictures.size() && !time.IsOver());
  ++changes;
  return left == pictures.size();
}

PlaceOnPage::PlaceOnPage(TextureOnGpu& picture, std::span<const std::byte> pixels) : picture_(picture) {
  const int width = picture.width, height = picture.height;
  const int wide = RoundUp(width + 2 * kEdge, kEdge), high = RoundUp(height + 2 * kEdge, 4 * kEdge);
  const auto take = [&](SharedPage& its) {
    CellRow* row = nullptr;
    Cell* cell = nullptr;
    for (size_t i = 0; i < its.rows.size() && !cell; ++i) {
      row = &its.rows[i];
      if (row->end - row->begin == high) cell = Insert(row->cells, wide, kWide);
    }
    if (!cell && (row = Insert(its.rows, high, kHigh))) cell = Insert(row->cells, wide, kWide);
    if (!cell) return false;
    page = its.texture;
    x_ = cell->begin;
    y_ = row->begin;
    cell->picture = &picture;
    return true;
  };
  // Writing to a page waits for the frames that read it. So the first pictures of a screen go to one that none reads.
  const auto isRead = [](const SharedPage& its) { return TextureOnGpu::Of(*its.texture).readIn >= Now.frame - 2; };
  if (std::ranges::none_of(Pages(), [&](SharedPage& its) { return !isRead(its) && take(its); }) &&
      std::ranges::none_of(Pages(), take))
    take(AddPage());
  const vec2 side(kWide, kHigh);
  scale = vec2(width, height) / side;
  shift = vec2(x_ + kEdge, y_ + kEdge) / side;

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
  const auto its = std::ranges::find(Pages(), page, [](const SharedPage& p) { return Ref<Texture>(p.texture); });
  const auto row = Find(its->rows, y_);
  row->cells.erase(Find(row->cells, x_));
  if (row->cells.empty()) its->rows.erase(row);
  const auto isEmpty = [](const SharedPage& p) { return p.rows.empty(); };
  if (isEmpty(*its) && std::ranges::count_if(Pages(), isEmpty) > 1) Pages().erase(its);
}

void PlaceOnPage::CopyTo(unsigned name) const {
  GLuint framebuffer = 0;
  const GLuint from = TextureOnGpu::ToRead(*page);
  gl.GenFramebuffers(1, &framebuffer);
  gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, name);
  for (int level = 0; level < picture_.levels; ++level) {
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from, level);
    gl.CopyTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, (x_ + kEdge) >> level, (y_ + kEdge) >> level,
                         std::max(1, picture_.width >> level), std::max(1, picture_.height >> level));
  }
  gl.DeleteFramebuffers(1, &framebuffer);
  TextureOnGpu::ForgetBindings();
  Drawing::ForgetTarget();
}
}  // namespace engine
