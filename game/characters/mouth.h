// Moves a dancer's lips from one mouth shape to the next. Mouth shapes are clips with a single frame.
#pragma once

#include "engine/animator.h"
#include "game/live/data/stage_keys.h"

namespace Live {
using namespace engine;

class Mouth {
 public:
  void Attach(GameObject& body);
  void Load(const LipSync& key) { ShapeOf(key.LipSyncType); }  // loads the mouth shape of a key in advance
  void Apply(const LipSync& key);
  void Update(double seconds);

 private:
  using Shape = std::vector<vec3>;  // positions of all lip bones
  const Shape& ShapeOf(const std::string& name);
  Ref<GameObject> body_;
  std::vector<Ref<GameObject>> lips_;
  std::unordered_map<std::string, Shape> shapes_;
  const Shape *from_ = nullptr, *to_ = nullptr;
  double start_ = 0;
  float duration_ = 0;
};
}  // namespace Live
