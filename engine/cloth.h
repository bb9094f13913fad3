// Cloth that hangs on a moving object, like a skirt on hips. It is made of strands side by side, from the top down; the
// first point of each is sewn on. It moves in steps of 1/60 s, so that it looks the same at any frame rate.
//
//   cloth_.SetUp(points, 5, true);                   // strands of 5 points each, closed to a ring
//   cloth_.capsules = {{hip, knee, 0.08f, true}};    // in each frame
//   cloth_.Move(*hips, Now.delta);
//   hem->localPosition = cloth_.Points()[4];
//
// All places are relative to that object, and in its scale.
#pragma once

#include "engine/object.h"
#include "engine/rotation.h"

namespace engine {
struct ClothSettings {
  float bendingStiffness = 0.1f;   // how strongly it returns to the shape in which it was sewn, 0 to 1
  float pleats = 0.3f;             // how much wider than that it can open
  float damping = 0.06f;           // the share of its speed that it loses in a step
  float friction = 0.3f;           // the share that it also loses where it touches a capsule
  float thickness = 0.014f;        // metres between it and a capsule
  vec3 acceleration{0, -9.8f, 0};  // of gravity and wind, in the world
  // How much it feels that the object changes its speed, and the air when the object moves on.
  float worldAccelerationScale = 1, worldVelocityScale = 0.5f;
  FIELDS(ClothSettings, bendingStiffness, pleats, damping, friction, thickness, acceleration, worldAccelerationScale,
         worldVelocityScale)
};

class Cloth {
 public:
  struct Capsule {
    vec3 from{0}, to{0};
    float radius = 0;
    bool isUnder = false;  // it stays on the inner side, like a leg in a skirt, however fast it moves
  };
  ClothSettings settings;
  std::vector<Capsule> capsules;  // first those that are under it

  // `length` is the number of points in a strand. A ring is seen from outside, other cloth from its front, with the
  // strands from left to right.
  void SetUp(std::vector<vec3> points, size_t length, bool isRing);
  void Move(const GameObject& on, float seconds);
  void Move(float seconds) { Move(Transform(), seconds); }  // on something that stands still
  void Settle() { isSettled_ = false; }                     // it hangs still in the next frame, wherever it is then
  // Moves a point of the shape in which it was sewn, and with it one that is sewn on.
  void Sew(size_t point, const vec3& place) { rest_[point] = place; }

  const std::vector<vec3>& Points() const { return points_; }
  quat Turn(size_t point) const;  // how the cloth has turned there

 private:
  struct Transform {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    float scale = 1;
  };
  void Move(const Transform& now, float seconds);
  void Step(const Transform& to, float share);
  void Pull();
  void Pull(size_t a, size_t b, float shortest, float longest, float shareOfA);
  void KeepOff(float share);  // from all capsules, where they are after this share of the frame
  void KeepOff(const Capsule& capsule, size_t number);
  void Measure(const Capsule& capsule, float* __restrict squares, float* __restrict heights) const;
  float Gap(size_t point) const;
  vec3 Normal(const std::vector<vec3>& points, size_t at) const;

  size_t length_ = 0;
  bool isRing_ = false, isSettled_ = false;
  std::vector<vec3> rest_, points_, next_, speeds_;  // speeds: metres in a step, as the object sees them
  std::vector<vec3> normals_, ups_;                  // at rest; up along the strand
  std::vector<float> down_, across_;                 // distances to the point above, and to that in the next strand
  std::vector<vec3> pushes_;                         // by capsules, in the last step
  // The same points and directions once more, as lists of x, y and z: that is how a processor calculates several at
  // once.
  struct ByAxis {
    std::vector<float> x, y, z;
    void Take(const std::vector<vec3>& all) {
      for (std::vector<float>* axis : {&x, &y, &z}) axis->resize(all.size());
      for (size_t i = 0; i < all.size(); ++i) Set(i, all[i]);
    }
    void Set(size_t i, const vec3& value) { x[i] = value.x, y[i] = value.y, z[i] = value.z; }
    vec3 operator[](size_t i) const { return {x[i], y[i], z[i]}; }
  };
  ByAxis nextByAxis_, normalsByAxis_, upsByAxis_;
  // Of the distances between each capsule and all points, and how far those are on the side where they belong.
  std::vector<float> squares_, heights_;
  std::vector<Capsule> before_;  // the capsules of the last frame
  Transform at_;
  vec3 shift_{0};  // of the object in the last step, as it saw it itself: a point moves by shift_ + turn_ * point
  glm::mat3 turn_{0};
  float due_ = 0;  // steps
};
}  // namespace engine
