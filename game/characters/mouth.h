// Lips that sing: they glide from one of the shapes in the motions to the next.
#pragma once

#include "engine/animator.h"
#include "game/live/data/stage_keys.h"

namespace Live {
using namespace engine;

class Mouth {
 public:
  void Find(GameObject& body);
  void Know(const Live::LipSync& key) { ShapeOf(key.LipSyncType); }  // so that it is there when it is sung
  void Take(const Live::LipSync& key);
  void Step(double moment);

 private:
  using Shape = std::vector<vec3>;  // the places of all lips
  const Shape& ShapeOf(const std::string& name);
  Ref<GameObject> body_;
  std::vector<Ref<GameObject>> lips_;
  std::unordered_map<std::string, Shape> shapes_;
  const Shape *from_ = nullptr, *to_ = nullptr;
  double since_ = 0;
  float seconds_ = 0;
};
}  // namespace Live
