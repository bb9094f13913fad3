// Light sticks in the dark below the stage, which swing with the song.
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class Audience : public MeshRenderer {
  FIELDS_OF(Audience, MeshRenderer)

 public:
  static constexpr int kAreas = 6;
  void Fill(const GameObject& stage);       // with as many sticks as its areas hold
  void Take(int area, const Color& color);  // -1: all of them
  void Swing(float beat);

 private:
  void AddArea(const GameObject& area, int number);
  Own<Mesh> sticks_;
};
}  // namespace Live
