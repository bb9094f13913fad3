#include "game/stage/render/smooth_picture.h"

namespace Live {
void SmoothPicture::Attach(Ref<Camera> field, Ref<Camera> figure) {
  field_ = field;
  figure_ = figure;
  figure->Drawn.Add(figure, [](Camera& camera) {
    if (camera.target) DrawFullScreen(camera.target, nullptr);
  });
}
void SmoothPicture::Update() {
  constexpr int samples[] = {1, 1, 2, 4};  // by quality
  const vec2 size = ScreenSize();
  if (samples[Quality()] == 1) texture_ = {};
  else if (!texture_ || vec2(texture_->Width(), texture_->Height()) != size)
    texture_ = Texture::Target(int(size.x), int(size.y), Pixels::Rgba8, 24, samples[Quality()]);
  field_->target = figure_->target = texture_;
}
void SmoothPicture::End() {
  if (field_) field_->target = nullptr;
  if (figure_) figure_->target = nullptr;
}
}  // namespace Live
