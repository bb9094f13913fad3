#include "engine/render/textures/texture.h"

#include <algorithm>
#include <cstring>
#include <unordered_set>

#include "engine/canvas.h"
#include "engine/core/core.h"
#include "engine/developer.h"
#include "engine/frame.h"
#include "engine/job.h"
#include "engine/loading_time.h"
#include "engine/log.h"
#include "engine/platform/screen.h"
#include "engine/program.h"
#include "engine/render/draw.h"

namespace engine {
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

void TextureOnGpu::UploadSome() {
  constexpr size_t part = 256 << 10;
  const auto goesOn = [](TextureOnGpu* texture) { return texture->upload->pixels->AreThere(); };
  for (LoadingTime time; !Uploads().empty() && !time.IsOver();) {
    const auto found = std::ranges::find_if(Uploads(), goesOn);
    if (found == Uploads().end() && !LoadingTime::isUnlimited) break;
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
    upload->rest = all.Bytes().last(BytesOf(width, height, levels, format));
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
  if (upload->atWork) std::erase(Uploads(), this);
  upload = nullptr;
}

// ---- pixels

static std::unordered_set<Texture*>& Loaded() {
  static auto& all = *new std::unordered_set<Texture*>;
  return all;
}
std::vector<Ref<Texture>> Program::LoadedTextures() { return {Loaded().begin(), Loaded().end()}; }

Texture::~Texture() {
  Loaded().erase(this);
  if (Drawing::Target() == this) Drawing::SetTarget(nullptr);
  if (onGpu_ && onGpu_->target) TargetOnGpu::GiveBack(onGpu_);
  else delete onGpu_;
}

static std::vector<TextureOnGpu*>& WithCopies() {
  static auto& all = *new std::vector<TextureOnGpu*>;
  return all;
}
TextureOnGpu::~TextureOnGpu() {
  if (IsComing()) std::erase(Uploads(), this);
  std::erase(WithCopies(), this);
  Free();
}
void TextureOnGpu::Free() {
  if (!names[0]) return;
  gl.DeleteTextures(3, names);
  std::ranges::fill(names, 0);
  std::ranges::fill(readings, -1);
  ForgetBindings();  // OpenGL may reuse these names for the next texture
  if (target) target->Free();
}
void TextureOnGpu::FreeOld(int64_t patience) {
  TargetOnGpu::FreeOld(patience);
  std::erase_if(WithCopies(), [=](TextureOnGpu* texture) {
    if (Now.frame - texture->takenIn < patience) return false;
    texture->FreeCopies();
    return true;
  });
}

static GLuint bound[16];

void TextureOnGpu::ForgetBindings() { std::fill(std::begin(bound), std::end(bound), ~0u); }

void TextureOnGpu::MakeName() {
  const auto size = [this] { return Format("{0} x {1} pixels", width, height); };
  const FramePart part("a new texture", size);
  const PixelKind& kind = target ? TargetOnGpu::KindFor(format) : KindOf(format);
  gl.GenTextures(1, &names[current]);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, bound[0] = names[current]);
  gl.TexStorage2D(GL_TEXTURE_2D, levels, kind.internal, width, height);
  if (kind.isSingle)  // shaders read the value in every channel, premultiplied white
    for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
      gl.TexParameteri(GL_TEXTURE_2D, channel, GL_RED);
  readings[current] = -1;
}

void TextureOnGpu::Write(int level, int x, int y, int w, int h, const std::byte* pixels) {
  const PixelKind& kind = KindOf(format);
  const auto size = [=] { return Format("{0} x {1} pixels", w, h); };
  const FramePart part("an upload", size);
  gl.ActiveTexture(GL_TEXTURE0);
  gl.BindTexture(GL_TEXTURE_2D, bound[0] = names[current]);
  gl.TexSubImage2D(GL_TEXTURE_2D, level, x, y, w, h, kind.format, kind.type, pixels);
}

static void CheckSize(int width, int height) {
  if (std::min(width, height) < 1 || std::max(width, height) > TextureOnGpu::kMostPixels)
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
  const auto read = [=](bool) { return ComingPixels::Levels{.format = format, .borrowed = pixels}; };
  const auto given = std::make_shared<ComingPixels>(0, read);
  given->Get();
  Texture* texture = Make(width, height, format, levels, given, isForPage);
  if (texture->onGpu_->IsComing()) texture->onGpu_->UploadNow();  // the caller may need their memory
  return texture;
}
Texture* TextureOnGpu::Make(int width, int height, Pixels format, int levels, std::shared_ptr<ComingPixels> pixels,
                            bool isForPage) {
  isForPage = isForPage && PlaceOnPage::Suits(width, height, format, levels);
  const bool isComing = GlIsThere() && !isForPage;
  if (isComing) {
    if (pixels->HaveRoom()) ComingPixels::ReadInBackground(pixels);
  } else {
    format = pixels->Get().format;
    pixels->Keep(BytesOf(width, height, levels, format));
  }
  Texture* texture = MakeEmpty(width, height, format, levels);
  Loaded().insert(texture);
  TextureOnGpu& t = *texture->onGpu_;
  t.isForPage = isForPage;
  t.upload.reset(new Upload{std::move(pixels)});
  if (isComing) t.upload->atWork.emplace(), Uploads().push_back(&t);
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
    std::vector<std::byte> all = Shrink(pixels->Get().Bytes(), from, to);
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
  if (t.isForPage && t.upload && GlIsThere()) {
    t.place = std::make_unique<PlaceOnPage>(t, t.upload->pixels->Get().Bytes());
    t.upload = nullptr;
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
  ++PlaceOnPage::changes;  // its place on the shared page may have changed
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
    if (std::exchange(t.place, nullptr)) ++PlaceOnPage::changes;  // it is not on a shared page any more
    return;
  }
  if (!t.upload) return;  // it is a target, which nobody has drawn into
  const std::span<std::byte> kept = t.upload->pixels->Keep(BytesOf(width_, height_, t.levels, t.format));
  for (int i = 0; i < height; ++i)
    std::memcpy(&kept[(size_t(y + i) * size_t(width_) + size_t(x)) * size_t(kind.size)], &pixels[row * size_t(i)], row);
}

// ---- reading them in shaders

void TextureOnGpu::MakeReadable() {
  UploadNow();
  if (names[current]) return;
  if (place) levels = PlaceOnPage::kLevels;  // the page has no others
  MakeName();
  if (place) place->CopyTo(names[current]);
}

GLuint TextureOnGpu::ToRead(const Texture& texture) {
  TextureOnGpu& t = Of(texture);
  t.MakeReadable();
  t.readIn = Now.frame;
  if (t.target) t.target->Resolve(t);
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
