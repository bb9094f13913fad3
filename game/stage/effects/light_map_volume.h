// The light of one lamp, along the forward direction of its object: a cone in the air, and a spot on the floor and on
// whoever stands in it. The StageLightController of the lamp writes the colors and moves the object.
#pragma once

#include "game/frame_order.h"
#include "game/stage/effects/floor_mark.h"
#include "game/stage/effects/light_shaft.h"

namespace Live {
class LightMapVolume : public Component {
  FIELDS_OF(LightMapVolume, Component, fov, nearLength, farLength)

 public:
  static constexpr int lateOrder = FrameOrder::stageEffects;
  float fov = 30;  // the opening of the cone in degrees
  float nearLength = 0.01f, farLength = 100;

  Color volumeColor{1};
  float volumeAlpha = 1;   // of the cone
  Color floorColor{1};     // alpha 0 switches the spot off
  Color modelColor{0.3f};  // on characters

  vec3 Direction() const { return Normal(Object()->VectorToWorld({0, 0, 1})); }
  float Spread() const;                  // the radius of the cone at a distance of one metre
  bool Reaches(const vec3& hips) const;  // whether a dancer with her hips at this place stands in the cone
  static const std::vector<Ref<LightMapVolume>>& All();  // those that are on
  // The first lamp whose cone holds a dancer with her hips at this place.
  static Ref<LightMapVolume> Lighting(const vec3& hips);

  void Awake() override;
  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void LightFloor();
  void FindShadows(Camera&);
  LightShaft shaft_;
  int64_t shaftIn_ = -1;  // the frame in which it was drawn
  bool hasShaft_ = false;
  Ref<MeshRenderer> cone_;  // comes with the model of the stage
  Ref<FloorMark> floor_;
};
}  // namespace Live
