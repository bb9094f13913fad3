// Finds the renderers that a camera sees, sorts them and draws them.
#pragma once

#include "engine/render/draw.h"

namespace engine {
void StepParticles();  // in each frame, after late updates

struct Painter {
  static void Draw(Camera& camera, void (*drawCanvases)(Camera*));
  static void Draw(Renderer& renderer, const Material* material, int pass, int part);  // null: with its own ones
  static bool DrawAhead(Renderer& renderer, const Texture* target);  // false: its shaders were already in use
  static bool IsUploading(const Renderer& renderer);                 // one of its textures

  static std::vector<Renderer*> renderers;  // in the order of their Awake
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
