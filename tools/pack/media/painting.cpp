#include "tools/pack/media/painting.h"

#include <SDL2/SDL_image.h>
#include <librsvg/rsvg.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>

#include <glm/common.hpp>

#include "engine/files.h"
#include "engine/log.h"

namespace pack {
Painting Painting::Half() const {
  Painting half(std::max(1, width / 2), std::max(1, height / 2));
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const int right = std::min(2 * x + 1, width - 1), below = std::min(2 * y + 1, height - 1);
      for (int c = 0; c < 4; ++c)
        half.At(x, y)[c] =
            uint8_t((At(2 * x, 2 * y)[c] + At(right, 2 * y)[c] + At(2 * x, below)[c] + At(right, below)[c] + 2) / 4);
    }
  return half;
}

// Works for any order of the colors if alpha is the last channel.
static auto SurfaceOf(const Painting& painting) {
  return std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>(
      cairo_image_surface_create_for_data(const_cast<uint8_t*>(painting.pixels.data()), CAIRO_FORMAT_ARGB32,
                                          painting.width, painting.height, painting.width * 4),
      cairo_surface_destroy);
}
static auto PenOf(cairo_surface_t* surface) {
  return std::unique_ptr<cairo_t, void (*)(cairo_t*)>(cairo_create(surface), cairo_destroy);
}
static void SwapRedAndBlue(Painting& painting) {
  for (size_t i = 0; i < painting.pixels.size(); i += 4) std::swap(painting.pixels[i], painting.pixels[i + 2]);
}

Painting Painting::Part(engine::vec4 from, int toWidth, int toHeight) const {
  Painting part(toWidth, toHeight);
  const auto surface = SurfaceOf(part), whole = SurfaceOf(*this);
  const auto cairo = PenOf(surface.get());
  cairo_scale(cairo.get(), double(toWidth) / double(from.z), double(toHeight) / double(from.w));
  cairo_set_source_surface(cairo.get(), whole.get(), -double(from.x), -double(from.y));
  cairo_pattern_set_filter(cairo_get_source(cairo.get()), CAIRO_FILTER_BEST);
  cairo_pattern_set_extend(cairo_get_source(cairo.get()), CAIRO_EXTEND_PAD);
  cairo_paint(cairo.get());
  cairo_surface_flush(surface.get());
  return part;
}
std::string Painting::ToPng() const {
  Painting copy = *this;
  SwapRedAndBlue(copy);
  std::string file;
  const cairo_write_func_t write = [](void* to, const unsigned char* bytes, unsigned size) {
    static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), size);
    return CAIRO_STATUS_SUCCESS;
  };
  if (cairo_surface_write_to_png_stream(SurfaceOf(copy).get(), write, &file)) engine::Fail("it cannot become a PNG");
  return file;
}
std::string Painting::ToJpeg() const {
  std::string file(pixels.size() + 4096, '\0');
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.data()), width, height, 32,
                                                            width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_RWops* to = SDL_RWFromMem(file.data(), int(file.size()));
  const bool isWritten = !IMG_SaveJPG_RW(surface, to, 0, 92);
  file.resize(size_t(SDL_RWtell(to)));
  SDL_RWclose(to);
  SDL_FreeSurface(surface);
  if (!isWritten) engine::Fail("it cannot become a JPEG");
  return file;
}

Painting ReadPicture(const std::string& file) {
  SDL_Surface* read = IMG_Load(file.c_str());
  SDL_Surface* rgba = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(read);
  if (!rgba) {
    SDL_TLSCleanup();  // frees SDL's error text of this worker thread
    engine::Fail("it is no picture that can be read");
  }
  Painting picture(rgba->w, rgba->h);
  for (int y = 0; y < picture.height; ++y)
    std::memcpy(picture.At(0, y), static_cast<const uint8_t*>(rgba->pixels) + y * rgba->pitch, size_t(rgba->w) * 4);
  SDL_FreeSurface(rgba);
  for (size_t i = 0; i < picture.pixels.size(); i += 4)
    for (size_t c = i; c < i + 3; ++c)
      picture.pixels[c] = uint8_t((picture.pixels[c] * picture.pixels[i + 3] + 127) / 255);
  return picture;
}

Drawing::Drawing(const std::string& file) : file_(file), text_(engine::Files::Read(file).value_or("")) {}

Painting Drawing::Draw(float pixelsToUnit, const std::string& color) const {
  return Draw([=](engine::vec2 units) { return units * pixelsToUnit; }, color);
}
Painting Drawing::Draw(const SizeFor& sizeFor, const std::string& color) const {
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, void (*)(void*)> svg(rsvg_handle_new_from_file(file_.c_str(), &error),
                                                         g_object_unref);
  if (!svg) engine::Fail(error->message);
  if (!color.empty()) {
    const std::string style = "svg { color: " + color + " }";
    rsvg_handle_set_stylesheet(svg.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
  }
  double width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height))
    engine::Fail("it needs a width and a height");
  const engine::vec2 size = glm::round(sizeFor({width, height}));
  if (!(size.x >= 1 && size.y >= 1 && size.x <= 4096 && size.y <= 4096)) engine::Fail("its size is beyond all bounds");
  Painting painting(int(size.x), int(size.y));
  const auto surface = SurfaceOf(painting);
  const auto cairo = PenOf(surface.get());
  const RsvgRectangle whole{0, 0, double(painting.width), double(painting.height)};
  if (!rsvg_handle_render_document(svg.get(), cairo.get(), &whole, &error)) engine::Fail(error->message);
  cairo_surface_flush(surface.get());
  SwapRedAndBlue(painting);
  return painting;
}

engine::vec4 Drawing::Border() const {
  const size_t at = text_.find("data-slice=\"");
  if (at == text_.npos) return engine::vec4(0);
  float left = 0, top = 0, right = 0, bottom = 0;
  if (std::sscanf(text_.c_str() + at + 12, "%f %f %f %f", &left, &top, &right, &bottom) != 4)
    engine::Fail("data-slice wants four numbers");
  return {left, bottom, right, top};
}

std::vector<std::string> Drawing::Links() const {
  std::vector<std::string> links;
  for (size_t at = 0; (at = text_.find("href=\"", at)) != text_.npos;) {
    at += 6;
    if (text_[at] != '#' && text_.compare(at, 5, "data:") != 0)
      links.push_back(text_.substr(at, text_.find('"', at) - at));
  }
  return links;
}
}  // namespace pack
