// A stage lamp with its beam and its light on the floor.
#pragma once

#include "game/characters/floor_mark.h"
#include "game/live/data/stage_keys.h"

namespace Live {
// Members that are missing in the key do not change the lamp.
struct LightEvent {
  std::string lightName;
  int lightIndex = 0;
  std::optional<Color> coneColor;
  std::optional<float> lightAlpha;
  float lightFadeTime = 0;
  std::optional<vec3> lightAngle;
  std::optional<int> formationIndex;  // the place of the dancer that it follows
  FIELDS(LightEvent, lightName, lightIndex, coneColor, lightAlpha, lightFadeTime, lightAngle, formationIndex)
};

class Lamp {
 public:
  Lamp(Ref<GameObject> object, float angle);  // angle: the opening of its beam in degrees
  const std::string& Name() const { return object_->name; }
  void Apply(const LightEvent& key, double seconds);
  void Update(const std::vector<Ref<GameObject>>& dancers, double seconds, bool hasJumped);

 private:
  float StrengthAt(double seconds) const;
  void LightFloor();
  Ref<GameObject> object_;
  Ref<MeshRenderer> beam_;
  Ref<FloorMark> floor_;
  float width_;  // radius of the beam, a metre away from the lamp
  Color color_{1};
  float strength_ = 0.3f, from_ = 0.3f, to_ = 0.3f, fadeSeconds_ = 0;
  double fadeStart_ = 0;
  vec3 direction_;
  int followed_ = 0;  // the place of a dancer; 0: none
};
}  // namespace Live
