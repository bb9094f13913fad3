// The light sticks of the audience, which swing with the song.
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class Audience : public MeshRenderer {
  FIELDS_OF(Audience, MeshRenderer)

 public:
  static constexpr int kAreas = 6;
  void Fill(const GameObject& stage);           // creates the sticks in all audience areas of the stage
  void SetColor(int area, const Color& color);  // -1 sets the color of all areas
  void Swing(float beat);

 private:
  void AddArea(const GameObject& area, int number);
  Own<Mesh> sticks_;
};
}  // namespace Live
