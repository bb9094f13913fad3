// Moves a lamp of the stage and fades it, by the events of the song. Everything follows from the second of the song, so
// a moment looks the same however it was reached. `since` is the second in which a change begins.
#pragma once

#include "game/stage/effects/light_map_volume.h"
#include "game/stage/stage_events.h"

namespace Live {
class StageLightController : public Component {
  FIELDS_OF(StageLightController, Component)

 public:
  int lightIndex = 0;  // among the lamps with this tag
  const Ref<LightMapVolume>& LightMap() const { return light_; }

  // `target` is the dancer that the event names, if any. An event that a note has triggered does not fade.
  void Apply(const StageEvent& event, const LightEvent& light, Ref<GameObject> target);
  void StartFade(double since, float time, float targetAlpha);  // time: from dark to full light
  void SetLightAlpha(float alpha) { StartFade(0, 0, alpha); }
  void TakePlaceOf(const StageLightController& other);
  void OnUpdate(double seconds);
  void Awake() override;

 private:
  struct Aim {  // a direction, or a dancer to follow
    vec3 direction{0, -1, 0};
    Ref<GameObject> target;
  };
  struct Ramp {
    float from = 0, to = 0, seconds = 0;
    double since = 0;
    float At(double now) const;
  };
  vec3 DirectionOf(const Aim& aim) const;
  Ref<LightMapVolume> light_;
  vec3 base_{0}, center_{0};  // its own place, and the center of its circle
  Aim aim_, earlierAim_;
  double aimedSince_ = -1;
  float fadeFrom_ = 0.3f, fadeTo_ = 0.3f, fadeSeconds_ = 0;
  double fadeSince_ = 0;
  float AlphaAt(double seconds) const;
  Ramp radius_;
  struct Turning {
    double since = 0;
    float from = 0, perSecond = 0;  // degrees
    float At(double now) const { return from + perSecond * float(now - since); }
  } revolution_, spin_;
};
}  // namespace Live
