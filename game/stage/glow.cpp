/*
 * Lets the camera draw into a texture, then blurs a small copy of it and combines both on the
 * screen. Update decides whether the textures exist, and Finish, called when the camera has drawn,
 * does nothing without them.
 */
#include "game/stage/glow.h"

namespace Live {
REGISTER(Glow)

static constexpr int kReduction = 4;  // the glow is blurred at a quarter of the size
// Antialiasing by quality. Without samples the camera draws to the screen, and nothing glows.
static constexpr int kSamples[] = {0, 0, 2, 4};

void Glow::Awake() {
  camera_ = Object()->Get<Camera>();
  camera_->Drawn.Add(this, &Glow::Finish);
  blur_ = Material::Make("Glow");
  finish_ = Material::Make("Finish");
  Update();
}

void Glow::Update() {
  const vec2 size = ScreenSize();
  const bool fits = picture_ && size == vec2(picture_->Width(), picture_->Height());
  // Without samples there is no picture to fit, so the last test keeps low qualities from starting
  // over each frame. The comparison comes first, so the initial -1 is not used as an index.
  if (quality_ == Quality() && (fits || !kSamples[quality_])) return;
  quality_ = Quality();
  for (Own<Texture>* texture : {&picture_, &light_, &blurred_}) *texture = {};
  camera_->target = nullptr;
  if (!kSamples[quality_]) return;
  const int width = int(size.x), height = int(size.y);
  picture_ = Texture::Target(width, height, Pixels::Rgba8, 24, kSamples[quality_]);
  light_ = Texture::Target(width / kReduction, height / kReduction, Pixels::Rgba8, 0);
  blurred_ = Texture::Target(width / kReduction, height / kReduction, Pixels::Rgba8, 0);
  camera_->target = picture_;
  finish_->Set("_Light", light_);
}

void Glow::Finish() {
  if (!picture_) return;
  finish_->Set("_Strength", strength_);
  enum { Gather, Across, Up };
  DrawFullScreen(picture_, light_, blur_, Gather);
  // Each round ends in light_, the texture that finish_ reads.
  for (const float reach : {1.0f, 2.5f}) {
    blur_->Set("_Reach", reach);
    DrawFullScreen(light_, blurred_, blur_, Across);
    DrawFullScreen(blurred_, light_, blur_, Up);
  }
  DrawFullScreen(picture_, nullptr, finish_);
}
}  // namespace Live
