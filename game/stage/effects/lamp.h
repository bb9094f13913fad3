// A lamp of the stage: its beam, and the light that it throws on the floor.
#pragma once

#include "game/characters/floor_mark.h"
#include "game/live/data/stage_keys.h"

namespace Live {
// What a key does not say stays as it is.
struct LightEvent {
  std::string lightName;
  int lightIndex = 0;
  std::optional<Color> coneColor;
  std::optional<float> lightAlpha;
  float lightFadeTime = 0;
  std::optional<vec3> lightAngle;
  std::optional<int> formationIndex;  // the dancer whom it follows
  FIELDS(LightEvent, lightName, lightIndex, coneColor, lightAlpha, lightFadeTime, lightAngle, formationIndex)
};

class Lamp {
 public:
  Lamp(Ref<GameObject> object, float angle);  // angle: of its cone, in degrees
  const std::string& Name() const { return object_->name; }
  void Take(const LightEvent& key, double moment);
  void Step(const std::vector<Ref<GameObject>>& dancers, double moment, bool isNew);

 private:
  float StrengthAt(double moment) const;
  void LightFloor();
  Ref<GameObject> object_;
  Ref<MeshRenderer> beam_;
  Ref<FloorMark> floor_;
  float width_;  // of the cone, a metre away from the lamp
  Color color_{1};
  float strength_ = 0.3f, from_ = 0.3f, to_ = 0.3f, fadeSeconds_ = 0;
  double fadeSince_ = 0;
  vec3 way_;
  int follows_ = 0;  // the place of a dancer; 0: nobody
};
}  // namespace Live
