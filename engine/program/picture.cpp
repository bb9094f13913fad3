#include <algorithm>

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/canvas/canvases.h"
#include "engine/core/costs.h"
#include "engine/platform/screen.h"
#include "engine/platform/system.h"
#include "engine/program/frame.h"
#include "engine/render/painter.h"
#include "engine/render/shots.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
// The canvases without a camera.
static void DrawScreen() {
  const vec2 size = ScreenSize();
  View pixels;
  pixels.viewProjection = pixels.projection = glm::orthoRH_NO(0.0f, size.x, 0.0f, size.y, -1e4f, 1e4f);
  pixels.pictureSize = vec4(size, 1.0f / size);
  Drawing::Use(pixels);
  Drawing::SetTarget(nullptr);
  Drawing::Clear(Camera::Depth, kClear);
  DrawCanvases(nullptr);
}

// Covers everything beside the largest possible canvas, where some backgrounds end and others do not.
static void DrawBorder(vec2 size) {
  Drawing::SetTarget(nullptr);
  const Rect used = UsedScreen();
  const vec2 low = used.min, high = used.Max();
  for (const Rect& bar : {Rect{{0, 0}, {low.x, size.y}}, Rect{{high.x, 0}, {size.x - high.x, size.y}},
                          Rect{{0, 0}, {size.x, low.y}}, Rect{{0, high.y}, {size.x, size.y - high.y}}})
    if (bar.size.x > 0 && bar.size.y > 0) Drawing::Clear(Camera::DepthAndColor, Screen::BorderColor(), &bar);
}

void DrawWorld() {
  if (!GlIsThere()) return;
  StillPicture::Begin();
  Drawing::Begin();
  PrepareCanvases();
  Glyphs::Send();
  Drawing::placesOfBones = CachedPlaces::NewNumber();

  static std::vector<Camera*> inOrder;
  inOrder.clear();
  for (Camera* camera : Painter::cameras)
    inOrder.insert(std::upper_bound(inOrder.begin(), inOrder.end(), camera,
                                    [](const Camera* a, const Camera* b) { return a->depth < b->depth; }),
                   camera);
  bool isScreenDrawn = false;
  double heard = SteadyTime();
  for (Camera* camera : inOrder) {
    if (camera->depth > Canvas::screenDepth && !std::exchange(isScreenDrawn, true)) DrawScreen();
    Guarded("the drawing", *camera, [&] { Painter::Draw(*camera, DrawCanvases); });
    if (SteadyTime() < heard + 1e-3) continue;  // asking the window system takes longer than most menus
    HearInput();
    heard = SteadyTime();
  }
  if (!isScreenDrawn) DrawScreen();
  DrawBorder(ScreenSize());
  Drawing::placesOfBones = 0;
  TakeShots();
  costs.pictures += StillPicture::End();
  TextureOnGpu::FreeOld();
}
}  // namespace engine
