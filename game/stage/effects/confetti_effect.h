// Paper in the air: a rain of confetti, or the shot of a cannon. The shader finds each piece from the second of the
// song, so there is nothing to move, and a moment looks the same after a seek. With `bones`, each of them throws all
// pieces, like cannons that fire together.
//
//   effect->Play(88.0);
//   effect->OnUpdate(90.5);
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class ConfettiEffect : public MeshRenderer {
  FIELDS_OF(ConfettiEffect, MeshRenderer, pieces_, area_, life_, fall_, speed_, spread_, size_, length_, shape_,
            colors_)

 public:
  void Play(double since);  // seconds in the song; paper in the air flies on
  void Stop(double since);  // paper in the air still comes down
  void Clear() { rounds_.clear(); }
  void OnUpdate(double seconds);
  float rate = 1;  // the share of the pieces that fly
  bool isHidden = false;

  void Awake() override;
  Bounds WorldBounds() const override;

 private:
  enum Shape { Square, Disc, Petal, Pennant };
  int pieces_ = 400;
  vec3 area_{0};       // the size of the box in which it begins
  float life_ = 8;     // seconds until a piece begins anew, or until all is over
  float fall_ = 1;     // metres per second
  float speed_ = 0;    // of a cannon's shot along its forward direction; 0 rains without end
  float spread_ = 14;  // degrees
  vec2 size_{0.07f, 0.1f};
  float length_ = 0;  // of a streamer in metres, whose width is size_.x
  int shape_ = Square;
  std::vector<Color> colors_;  // the five lines by default

  void CutPaper();
  void AddPieces(uint8_t bone);
  Own<Mesh> paper_;
  struct Round {
    double from = 0, until = 0;
  };
  std::vector<Round> rounds_;  // each start of the paper, the latest first
};
}  // namespace Live
