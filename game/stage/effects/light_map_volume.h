// The light of one lamp, along the forward direction of its object: a cone in the air, and a spot on the floor and on
// whoever stands in it. The StageLightController of the lamp writes the colors and moves the object.
#pragma once

#include "game/frame_order.h"
#include "game/stage/effects/floor_mark.h"
#include "game/stage/effects/light_shaft.h"

namespace Live {
struct LampColors {
  Color volumeColor{1};
  float volumeAlpha = 1;   // of the cone
  Color floorColor{1};     // alpha 0 switches the spot off
  Color modelColor{0.3f};  // on characters
};

class LightMapVolume : public Component, public LampColors {
  FIELDS_OF(LightMapVolume, Component)

 public:
  static constexpr int lateOrder = FrameOrder::stageEffects;
  enum DispFlag { Volume = 1, FloorMap = 2 };  // the cone; its light on the floor and on dancers
  int dispFlag = Volume | FloorMap;
  bool shaftDisplayFlag = true;  // dancers have shadows in the light
  // The opening in degrees, and where the cone begins and ends. A lamp whose model has no cone gets one.
  void SetCone(float fov, float nearLength, float farLength);
  // `shape` is the picture of its spot on the floor; none is round. The cone is less bright in some directions than in
  // others, by up to `randomRate`.
  void SetShape(Ref<Texture> shape, float randomRate);
  float circleRate = 1;  // how much of the cone is bright on the floor and on dancers
  float Length() const { return farLength_; }
  float Opening() const;  // the spread of the lamp before it is scaled

  vec3 Direction() const { return Normal(Object()->VectorToWorld({0, 0, 1})); }
  float Spread() const;                   // the radius of the cone at a distance of one metre
  bool Reaches(const vec3& hips) const;   // whether a dancer with her hips at this place stands in the cone
  static RefList<LightMapVolume>& All();  // those that are on
  // The first lamp whose cone holds a dancer with her hips at this place.
  static Ref<LightMapVolume> Lighting(const vec3& hips);

  void Awake() override;
  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void MakeCone();
  void LightFloor();
  void FindShadows(Camera&);
  LightShaft shaft_;
  int64_t shaftIn_ = -1;  // the frame in which it was drawn
  bool hasShaft_ = false, isLit_ = false;
  int turn_ = 0;  // every third picture is enough for the shadows in the air, so the lamps take turns
  float fov_ = 30, nearLength_ = 0.01f, farLength_ = 100;
  Ref<MeshRenderer> cone_;
  Own<Mesh> ownCone_;
  Ref<FloorMark> floor_;
};
}  // namespace Live
