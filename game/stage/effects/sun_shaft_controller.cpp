/*
 * Keeps a list of enabled suns, draws the glow of each and adds rays for one of them. Shining
 * picks the first in the list that has light, and SunRays asks it in each frame. The rays are
 * gathered from the finished picture into a smaller texture, spread twice and added back to the
 * same picture.
 */
#include "game/stage/effects/sun_shaft_controller.h"

#include <algorithm>

#include "engine/ref_list.h"
#include "engine/rotation.h"
#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(SunShaftController)
REGISTER(SunRays)

static RefList<SunShaftController>& Enabled() {
  // Made at the first call, so it exists whenever a sun is enabled.
  static RefList<SunShaftController> all;
  return all;
}

// The shader turns the square towards the camera and draws a round glow.
void SunShaftController::Awake() {
  MeshRenderer::Awake();
  disc_ = Own(new Mesh);
  disc_->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
  disc_->triangles = {{0, 1, 2, 0, 2, 3}};
  disc_->Changed();
  disc_->bounds.size = vec3(2);
  mesh = disc_;
  materials = {BuiltIn<Material>("stages/sun")};
  isVisible = false;
}
void SunShaftController::OnEnable() { Enabled().Add(this); }
void SunShaftController::OnDisable() {
  isVisible = false;
  Enabled().Remove(this);
}
bool SunShaftController::Shines() const {
  return intensity > 0 && color.a > 0 && std::max({color.r, color.g, color.b}) > 0;
}
void SunShaftController::LateUpdate() {
  // Quality 0 hides the glow, but Shines does not depend on it.
  isVisible = Shines() && Quality() > 0;
  if (isVisible) OwnMaterial().Set("_Color", vec4(vec3(color) * color.a * std::min(intensity, 1.0f), 0));
}

Ref<SunShaftController> SunShaftController::Shining() {
  for (SunShaftController& one : Enabled())
    if (one.Shines()) return &one;
  return nullptr;
}

// ---- rays

void SunRays::Awake() {
  material_ = Material::Make("sun-rays");
  Object()->Get<Camera>()->Drawn.Add(this, &SunRays::Draw);
}

void SunRays::Draw(Camera& camera) {
  if (Quality() < 3 || !camera.target) return;
  const Ref<SunShaftController> sun = SunShaftController::Shining();
  const bool isPrepared = bool(light_);  // the first frame prepares the shader and the textures, also without a sun
  if (!sun && isPrepared) return;
  const vec3 center = sun ? sun->Object()->Position() : vec3(0);
  const vec4 place = camera.Projection() * camera.View() * vec4(center, 1);
  constexpr float farthest = 1.6f;  // from the middle of the picture to where rays still reach it
  // Compared without dividing by w. The first test makes sure that the sun is in front of the
  // camera.
  const bool isNear = place.w > camera.near && std::max(std::abs(place.x), std::abs(place.y)) < farthest * place.w;
  if (!isNear && isPrepared) return;

  const Texture& picture = *camera.target;
  constexpr int reduction = 4;
  const int width = picture.Width() / reduction, height = picture.Height() / reduction;
  // Also true in the first frame, when there is no texture yet; from then on the effect counts as
  // prepared.
  if (!RenderUtil::HasSize(light_, width, height))
    for (Own<Texture>* texture : {&light_, &rays_}) *texture = Texture::Target(width, height, Pixels::Rgba8, 0);
  // Three times the radius of the glow, in halves of the picture's height; it shrinks with the
  // distance w.
  const float radius = sun ? 3 * sun->Object()->localScale.x * camera.Projection()[1][1] / place.w : 0;
  material_->Set("_Center", vec4(place.x / place.w * 0.5f + 0.5f, place.y / place.w * 0.5f + 0.5f, radius, 0));
  material_->Set("_Color", sun ? vec4(vec3(sun->color), Clamp01(sun->backColorRate)) : vec4(0));
  // A frame that only prepares has strength 0.
  material_->Set("_Strength", sun && isNear ? std::min(1.2f * sun->intensity * sun->color.a, 2.0f) : 0);
  enum Pass { Gather, Spread, Add };
  DrawFullScreen(camera.target, light_, material_, Gather);
  const float reach = sun ? Clamp(sun->scaleRate, 0.0f, 0.12f) : 0;
  // The second pass goes seven times as far as the first: 0.1, then 0.7.
  for (const float step : {reach, reach * 7}) {
    material_->Set("_Reach", step);
    DrawFullScreen(light_, rays_, material_, Spread);
    // A pass cannot read the texture it draws to, so the two trade places and the newest result is
    // in light_ again, where the next pass and Add read it.
    std::swap(light_, rays_);
  }
  DrawFullScreen(light_, camera.target, material_, Add);
}
}  // namespace Live
