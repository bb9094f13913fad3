#include "engine/render/textures/texture.h"

#include <algorithm>
#include <cstring>

#include "engine/assets/loaded_bundles.h"
#include "engine/canvas.h"
#include "engine/core/core.h"
#include "engine/developer.h"
#include "engine/frame.h"
#include "engine/job.h"
#include "engine/log.h"
#include "engine/platform/screen.h"
#include "engine/render/draw.h"
#include "engine/render/still_picture.h"

namespace engine {
static constexpr int kMostPixels = 8192;  // of a side

const PixelKind& KindOf(Pixels format) {
  static const PixelKind kinds[] = {{GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4, false},
                                    {GL_RGB10_A2, GL_RGBA, GL_UNSIGNED_INT_2_10_10_10_REV, 4, false},
                                    {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 2, false},
                                    {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1, true},
                                    {GL_R16F, GL_RED, GL_HALF_FLOAT, 2, true},
                                    {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8, false}};
  return kinds[int(format)];
}

// ---- uploads

static std::vector<TextureOnGpu*>& Uploads() {
  static auto& uploads = *new std::vector<TextureOnGpu*>;
  return uploads;
}
bool TextureOnGpu::AreUploaded() { return Uploads().empty(); }

void TextureOnGpu::UploadSome(double seconds) {
  constexpr size_t part = 256 << 10;
  const auto goesOn = [](TextureOnGpu* texture) { return texture->upload->pixels->AreThere(); };
  for (const double end = SteadyTime() + seconds; !Uploads().empty() && SteadyTime() < end;) {
    const auto found = std::ranges::find_if(Uploads(), goesOn);
    if (found == Uploads().end() && !isFirstSceneAwaited) break;
    (found == Uploads().end() ? Uploads().front() : *found)->UploadRows(part);
  }
  for (const TextureOnGpu* texture : Uploads())
    if (texture->upload->pixels->HaveRoom()) ComingPixels::ReadInBackground(texture->upload->pixels);
}
void TextureOnGpu::UploadNow() {
  while (upload) UploadRows(SIZE_MAX);
}
void TextureOnGpu::TakePixels() {
  if (!upload->rest.empty()) return;
  try {
    const ComingPixels::Levels& all = upload->pixels->Get();
    format = all.format;
    upload->rest = all.bytes.last(BytesOf(width, height, levels, format));
  } catch (...) {
    LogException("a picture that cannot be decoded");
    const auto none = [this](bool) {
      return ComingPixels::Levels{.format = format,
                                  .decoded = std::vector<std::byte>(BytesOf(width, height, levels, format))};
    };
    upload->pixels = std::make_shared<ComingPixels>(0, none);
    TakePixels();
  }
}
// At least one row.
void TextureOnGpu::UploadRows(size_t bytes) {
  TakePixels();
  if (!names[current]) return MakeName();  // a driver may clear all of its memory first
  const int wide = std::max(1, width >> upload->level), high = std::max(1, height >> upload->level);
  const size_t row = BytesOf(wide, 1, 1, format);
  const int rows = int(std::clamp<size_t>(bytes / row, 1, size_t(high - upload->row)));
  Write(upload->level, 0, upload->row, wide, rows, upload->rest.data());
  upload->rest = upload->rest.subspan(row * size_t(rows));
  upload->row += rows;
  if (upload->row == high) ++upload->level, upload->row = 0;
  if (upload->level < levels) return;
  upload = nullptr;
  std::erase(Uploads(), this);
}

// ---- targets that wait for the next one to need them

namespace {
struct Resting {
  TextureOnGpu* texture;
  int64_t since;
};
}  // namespace
static std::vector<Resting>& RestingTargets() {
  static auto& pool = *new std::vector<Resting>;
  return pool;
}

static std::vector<TextureOnGpu*>& WithCopies() {
  static auto& all = *new std::vector<TextureOnGpu*>;
  return all;
}

void TextureOnGpu::FreeOld(int64_t patience) {
  std::erase_if(RestingTargets(), [=](const Resting& resting) {
    if (Now.frame - resting.since < patience) return false;
    delete resting.texture;
    return true;
  });
  std::erase_if(WithCopies(), [=](TextureOnGpu* texture) {
    if (Now.frame - texture->takenIn < patience) return false;
    texture->FreeCopies();
    return true;
  });
}

Own<Texture> Texture::Target(int width, int height, Pixels format, int depthBits, int samples) {
  width = Clamp(width, 1, kMostPixels);
  height = Clamp(height, 1, kMostPixels);
  auto* texture = new Texture;
  texture->width_ = width;
  texture->height_ = height;
  const auto fits = [&](const Resting& resting) {
    const TextureOnGpu& t = *resting.texture;
    return t.width == width && t.height == height && t.format == format && t.target->depthBits == depthBits &&
           t.target->samples == samples;
  };
  if (const auto found = std::ranges::find_if(RestingTargets(), fits); found != RestingTargets().end()) {
    texture->onGpu_ = found->texture;
    RestingTargets().erase(found);
  } else {
    texture->onGpu_ = new TextureOnGpu{.width = width, .height = height, .format = format};
    texture->onGpu_->target.reset(new TargetOnGpu{.depthBits = depthBits, .samples = samples});
  }
  return Own(texture);
}

Texture::~Texture() {
  if (Drawing::Target() == this) Drawing::SetTarget(nullptr);
  if (onGpu_ && onGpu_->target) RestingTargets().push_back({onGpu_, Now.frame});
  else delete onGpu_;
}

TextureOnGpu::~TextureOnGpu() {
  if (upload) std::erase(Uploads(), this);
  std::erase(WithCopies(), this);
  Free();
}
void TextureOnGpu::Free() {
  if (!names[0]) return;
  gl.DeleteTextures(3, names);
  std::ranges::fill(names, 0);
  std::ranges::fill(readings, -1);
  ForgetBindings();  // OpenGL may reuse these names for the next texture
  if (!target) return;
  const GLuint framebuffers[] = {target->framebuffer, target->resolved}, buffers[] = {target->depth, target->color};
  gl.DeleteFramebuffers(2, framebuffers);
  gl.DeleteRenderbuffers(2, buffers);
  *target = {.depthBits = target->depthBits, .samples = target->samples};
}
void TextureOnGpu::FreeUnused(const Texture& target, int64_t patience) {
  TextureOnGpu& its = Of(target);
  if (its.names[0] && Now.frame - its.target->drawnIn > patience) its.Free(), Drawing::ForgetTarget();
}

// Replaces formats that this context cannot draw into.
static const PixelKind& KindToDraw(Pixels format) {
  static const bool hasFloats = GlHas("GL_EXT_color_buffer_float") || GlHas("GL_EXT_color_buffer_half_float");
  const bool isFloat = format == Pixels::R16F || format == Pixels::Rgba16F;
  return KindOf(isFloat && !hasFloats ? Pixels::Rgba8 : format);
}

void TextureOnGpu::MakeTarget() {
  static const GLint most = [] {
    GLint most = 1;
    gl.GetIntegerv(GL_MAX_SAMPLES, &most);
    return most;
  }();
  TargetOnGpu& t = *target;
  const GLsizei samples = t.samples > 1 ? std::min(t.samples, most) : 0;
  const auto make = [&](GLuint& buffer, GLenum format) {
    gl.GenRenderbuffers(1, &buffer);
    gl.BindRenderbuffer(GL_RENDERBUFFER, buffer);
    gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  };
  if (samples) make(t.color, KindToDraw(format).internal);
  // The same format as the screen, so that the driver compiles each shader only once.
  if (t.depthBits) make(t.depth, t.depthBits > 16 ? GL_DEPTH24_STENCIL8 : GL_DEPTH_COMPONENT16);
  gl.GenFramebuffers(1, &t.framebuffer);
  gl.BindFramebuffer(GL_FRAMEBUFFER, t.framebuffer);
  if (t.color) {
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, t.color);
  } else {
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, names[0], 0);
  }
  if (t.depth)
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, t.depthBits > 16 ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT,
                               GL_RENDERBUFFER, t.depth);
  if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    LogError("a picture of {0} x {1} pixels, {2}, cannot be drawn into", width, height, NameOf(format));
  if (t.color) {
    gl.GenFramebuffers(1, &t.resolved);
    gl.BindFramebuffer(GL_FRAMEBUFFER, t.resolved);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, names[0], 0);
  }
}

GLuint TextureOnGpu::Framebuffer(const Texture& texture) {
  TextureOnGpu& t = Of(texture);
  if (!t.target) Fail("one can only draw into a texture that was made as a target");
  if (!t.names[0]) t.MakeName();
  if (!t.target->framebuffer) t.MakeTarget();
  t.target->isDrawn = true;
  if (std::exchange(t.target->drawnIn, Now.frame) != Now.frame) {
    t.target->isOld = true;
    if (t.readIn == Now.frame) StillPicture::Renew();  // each frame builds on the last one
  }
  return t.target->framebuffer;
}

// ---- pixels

static GLuint bound[16];

void TextureOnGpu::ForgetBindings() { std::fill(std::begin(bound), std::end(bound), ~0u); }

void TextureOnGpu::MakeName() {
  const auto size = [this] { return Format("{0} x {1} pixels", width, height); };
  const FramePart part("a new texture", size);
  const PixelKind& kind = target ? KindToDraw(format) : KindOf(format);
  gl.GenTextures(1, &names[current]);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, bound[0] = names[current]);
  gl.TexStorage2D(GL_TEXTURE_2D, levels, kind.internal, width, height);
  if (kind.isSingle)  // shaders read the value in every channel, premultiplied white
    for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
      gl.TexParameteri(GL_TEXTURE_2D, channel, GL_RED);
  readings[current] = -1;
}

void TextureOnGpu::UploadAll(std::span<const std::byte> pixels) {
  MakeName();
  const std::byte* from = pixels.data();
  for (int i = 0; i < levels && !pixels.empty(); ++i) {
    const int w = std::max(1, width >> i), h = std::max(1, height >> i);
    Write(i, 0, 0, w, h, from);
    from += BytesOf(w, h, 1, format);
  }
  ForgetWaiting();
}
void TextureOnGpu::ForgetWaiting() { std::vector<std::byte>().swap(waiting); }
void TextureOnGpu::Write(int level, int x, int y, int w, int h, const std::byte* pixels) {
  const PixelKind& kind = KindOf(format);
  const auto size = [=] { return Format("{0} x {1} pixels", w, h); };
  const FramePart part("an upload", size);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, bound[0] = names[current]);
  gl.TexSubImage2D(GL_TEXTURE_2D, level, x, y, w, h, kind.format, kind.type, pixels);
}

static void CheckSize(int width, int height) {
  if (std::min(width, height) < 1 || std::max(width, height) > kMostPixels)
    Fail(Format("a texture cannot have {0} x {1} pixels", width, height));
}
Texture* TextureOnGpu::MakeEmpty(int width, int height, Pixels format, int levels) {
  auto* texture = new Texture;
  texture->width_ = width;
  texture->height_ = height;
  texture->onGpu_ = new TextureOnGpu{.width = width, .height = height, .levels = levels, .format = format};
  return texture;
}
Texture* TextureOnGpu::Make(int width, int height, Pixels format, int levels, std::span<const std::byte> pixels,
                            bool isForPage) {
  CheckSize(width, height);
  if (pixels.size() != BytesOf(width, height, levels, format))
    Fail(Format("{0} bytes are no {1} x {2} pixels, {3}", pixels.size(), width, height, NameOf(format)));
  isForPage = isForPage && PlaceOnPage::Suits(width, height, format, levels);
  if (isForPage || !GlIsThere())
    return MakeWaiting(width, height, format, levels, {pixels.begin(), pixels.end()}, isForPage);
  Texture* texture = MakeEmpty(width, height, format, levels);
  texture->onGpu_->UploadAll(pixels);
  return texture;
}
Texture* TextureOnGpu::MakeWaiting(int width, int height, Pixels format, int levels, std::vector<std::byte> pixels,
                                   bool isForPage) {
  Texture* texture = MakeEmpty(width, height, format, levels);
  TextureOnGpu& t = *texture->onGpu_;
  t.isForPage = isForPage;
  t.waiting = std::move(pixels);
  return texture;
}
Texture* TextureOnGpu::Make(int width, int height, Pixels format, int levels, std::shared_ptr<ComingPixels> pixels,
                            bool isForPage) {
  isForPage = isForPage && PlaceOnPage::Suits(width, height, format, levels);
  if (isForPage || !GlIsThere()) {
    ComingPixels::Levels all = pixels->Take();
    const size_t size = BytesOf(width, height, levels, all.format);
    if (all.decoded.size() == size)  // it is faster not to copy them
      return MakeWaiting(width, height, all.format, levels, std::move(all.decoded), isForPage);
    return Make(width, height, all.format, levels, all.bytes.last(size), isForPage);
  }
  Texture* texture = MakeEmpty(width, height, format, levels);
  if (pixels->HaveRoom()) ComingPixels::ReadInBackground(pixels);
  texture->onGpu_->upload.reset(new Upload{std::move(pixels)});
  Uploads().push_back(texture->onGpu_);
  return texture;
}

// Whether the screen cannot show more than so many pixels per canvas unit.
static bool AreEnough(float pixelsPerUnit) {
  return Canvas::UnitsToPixels({1, 0}).x - Canvas::UnitsToPixels({0, 0}).x <= pixelsPerUnit * 1.01f;
}
static std::shared_ptr<ComingPixels> Shrunk(const std::shared_ptr<ComingPixels>& pixels, glm::ivec2 from, glm::ivec2 to,
                                            int levels) {
  const size_t size = BytesOf(to.x, to.y, levels, Pixels::Rgba8);
  const auto shrink = [=](bool) {
    std::vector<std::byte> all = Shrink(pixels->Get().bytes, from, to);
    AddLevels(all, to.x, to.y);
    all.resize(size);
    return ComingPixels::Levels{.decoded = std::move(all)};
  };
  return std::make_shared<ComingPixels>(size, shrink, pixels);
}
Texture* TextureOnGpu::MakeForScreen(int width, int height, Pixels format, int levels,
                                     std::shared_ptr<ComingPixels> pixels, bool isForPage, float scale) {
  const float half = scale / 2, enough = 1;
  const bool canBeSmaller = GlIsThere() && levels > 1;
  Texture* texture = nullptr;
  if (canBeSmaller && half >= 1 && AreEnough(half)) {
    pixels->isHalfEnough = true;
    texture = Make(width / 2, height / 2, format, levels - 1, std::move(pixels), isForPage);
    texture->onGpu_->enoughFor = half;
  } else if (canBeSmaller && !isForPage && format == Pixels::Rgba8 && std::min(width, height) >= 3 &&
             ShrinksForScreen(scale) && AreEnough(enough)) {
    const glm::ivec2 to(vec2(width, height) / scale + 0.5f);
    const int left = std::min(levels, LevelsOf(to.x, to.y));
    texture = Make(to.x, to.y, format, left, Shrunk(pixels, {width, height}, to, left));
    texture->onGpu_->enoughFor = enough;
  } else {
    return Make(width, height, format, levels, std::move(pixels), isForPage);
  }
  texture->width_ = width;  // sprites count in these pixels
  texture->height_ = height;
  return texture;
}
bool LacksDetail(const Thing& asset) {
  const auto* texture = dynamic_cast<const Texture*>(&asset);
  const float enough = texture ? TextureOnGpu::Of(*texture).enoughFor : 0;
  return enough > 0 && !AreEnough(enough);
}

const PlaceOnPage* TextureOnGpu::FindPlace(const Texture& texture) {
  TextureOnGpu& t = Of(texture);
  if (t.isForPage && !t.waiting.empty() && GlIsThere()) {
    t.place = std::make_unique<PlaceOnPage>(t, t.waiting);
    t.ForgetWaiting();
  }
  return t.place.get();
}
Own<Texture> Texture::Make(int width, int height, Pixels format, std::span<const std::byte> pixels) {
  CheckSize(width, height);
  const std::vector<std::byte> empty(pixels.empty() ? BytesOf(width, height, 1, format) : 0);
  return Own(TextureOnGpu::Make(width, height, format, 1, pixels.empty() ? empty : pixels));
}

size_t Texture::Size() const { return BytesOf(onGpu_->width, onGpu_->height, onGpu_->levels, onGpu_->format); }
bool Texture::TakeOver(Asset& fresh) {
  auto& from = static_cast<Texture&>(fresh);
  std::swap(width_, from.width_);
  std::swap(height_, from.height_);
  std::swap(onGpu_, from.onGpu_);
  isSmooth = from.isSmooth;
  repeats = from.repeats;
  BuildWidgetsAnew();  // its place on the shared page may have changed
  return true;
}

void TextureOnGpu::FreeCopies() {
  std::swap(names[0], names[current]);
  std::swap(readings[0], readings[current]);
  current = 0;
  gl.DeleteTextures(2, names + 1);
  std::fill(names + 1, names + 3, 0);
  std::fill(readings + 1, readings + 3, -1);
  ForgetBindings();
}
bool TextureOnGpu::TakeOther() {
  if (!names[current] || readIn < Now.frame - 2) return false;
  if (std::ranges::find(WithCopies(), this) == WithCopies().end()) WithCopies().push_back(this);
  takenIn = Now.frame;
  current = (current + 1) % 3;
  if (!names[current]) MakeName();
  return true;
}
void Texture::Write(std::span<const std::byte> pixels) {
  TextureOnGpu& t = *onGpu_;
  if (pixels.size() != BytesOf(width_, height_, 1, t.format)) Fail("the pixels do not fill the texture");
  t.TakeOther();
  Write(pixels, 0, 0, width_, height_);
}
void Texture::Write(std::span<const std::byte> pixels, int x, int y, int width, int height) {
  TextureOnGpu& t = *onGpu_;
  const PixelKind& kind = KindOf(t.format);
  const size_t row = size_t(width) * size_t(kind.size);
  if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > width_ || y + height > height_ ||
      pixels.size() != row * size_t(height))
    Fail("the pixels do not fit into the texture");
  if (GlIsThere()) {
    t.MakeReadable();
    t.Write(0, x, y, width, height, pixels.data());
    if (std::exchange(t.place, nullptr)) BuildWidgetsAnew();  // it is not on a shared page any more
    return;
  }
  t.waiting.resize(BytesOf(width_, height_, t.levels, t.format));
  for (int i = 0; i < height; ++i)
    std::memcpy(&t.waiting[(size_t(y + i) * size_t(width_) + size_t(x)) * size_t(kind.size)], &pixels[row * size_t(i)],
                row);
}

// ---- reading them in shaders

void TextureOnGpu::MakeReadable() {
  UploadNow();
  if (names[current]) return;
  if (place) {
    levels = PlaceOnPage::kLevels;  // the page has no others
    MakeName();
    place->CopyTo(names[current]);
  } else if (target) {
    MakeName();
  } else {
    UploadAll(waiting);
  }
}

GLuint TextureOnGpu::ToRead(const Texture& texture) {
  TextureOnGpu& t = Of(texture);
  t.MakeReadable();
  t.readIn = Now.frame;
  if (t.target && t.target->resolved && std::exchange(t.target->isDrawn, false)) {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, t.target->framebuffer);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, t.target->resolved);
    gl.BlitFramebuffer(0, 0, t.width, t.height, 0, 0, t.width, t.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    Drawing::ForgetTarget();
  }
  return t.names[t.current];
}

void TextureOnGpu::Bind(const Texture& texture, int unit) {
  const GLuint name = ToRead(texture);
  TextureOnGpu& t = Of(texture);
  const int reading = texture.isSmooth + 2 * texture.repeats + 4 * (quality > 1);
  const bool isSet = std::exchange(t.readings[t.current], reading) == reading;
  if (bound[unit] == name && isSet) return;
  gl.ActiveTexture(GL_TEXTURE0 + GLenum(unit));
  gl.BindTexture(GL_TEXTURE_2D, bound[unit] = name);
  if (isSet) return;
  const GLint smooth = texture.isSmooth ? GL_LINEAR : GL_NEAREST;
  const GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  const GLint smaller = !texture.isSmooth ? GL_NEAREST_MIPMAP_NEAREST
                        : quality > 1     ? GL_LINEAR_MIPMAP_LINEAR
                                          : GL_LINEAR_MIPMAP_NEAREST;
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, t.levels > 1 ? smaller : smooth);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}
}  // namespace engine
