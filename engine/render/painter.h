// Who is seen by which camera, and in what order.
#pragma once

#include "engine/render/draw.h"

namespace engine {
struct Painter {
  static void Draw(Camera& camera);
  static void Draw(Renderer& renderer, const Material* material, int pass, int part);  // none: its own
  static bool DrawAhead(Renderer& renderer, const Texture* target);                    // false: nothing new

  static std::vector<Renderer*> renderers;  // that have been shown, in that order
  static std::vector<Camera*> cameras;

 private:
  struct Seen {
    Renderer* renderer;
    size_t part;
    int queue;
    float distance;
    int order;
    size_t number;
  };
  static void Look(const Camera& camera, const View& view);
  static void DrawAll(Camera& camera, const std::vector<Seen>& seen);
  static std::vector<Seen> opaque, blended;
};
}  // namespace engine
