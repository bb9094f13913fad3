// Lips that sing: they glide from one of the shapes in the motions to the next.
#pragma once

#include "engine/animator.h"
#include "game/gallery/song_keys.h"

namespace Gallery {
class Mouth {
 public:
  void Find(GameObject& body, int place);
  void Step(double moment);

 private:
  using Shape = std::vector<vec3>;  // the places of all lips
  struct Key {
    double time;
    const Shape* shape;
  };
  const Shape* ShapeOf(GameObject& body, const std::string& name);
  std::vector<Ref<GameObject>> lips_;
  std::vector<std::pair<std::string, std::unique_ptr<Shape>>> shapes_;
  std::vector<Key> keys_;
  size_t next_ = 0;
};
}  // namespace Gallery
