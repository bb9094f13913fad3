// A lamp of the stage: its beam, and the light that it throws on the floor.
#pragma once

#include "game/gallery/floor_mark.h"
#include "game/gallery/song_keys.h"

namespace Gallery {
class Lamp {
 public:
  Lamp(Ref<GameObject> object, float angle);  // angle: of its cone, in degrees
  const std::string& Name() const { return object_->name; }
  void Take(const StageKey& key);
  void Step(const std::vector<Ref<GameObject>>& dancers, bool isNew);

 private:
  void LightFloor();
  Ref<GameObject> object_;
  Ref<MeshRenderer> beam_;
  Ref<FloorMark> floor_;
  float width_;  // of the cone, a metre away from the lamp
  Color color_{1};
  float strength_ = 0.3f, wanted_ = 0.3f, fadeSeconds_ = 0;
  vec3 way_;
  int follows_ = 0;  // the place of a dancer; 0: nobody
};
}  // namespace Gallery
