// The ways in which an audience moves its light sticks. concerts/glow-sticks.json has them by name.
//
//   const PsylliumAnimation movements;
//   const auto pose = movements.At(movements.Find("Sway"), 1.5);
#pragma once

#include "engine/fields.h"
#include "engine/maths.h"

namespace Live {
using namespace engine;

struct PsylliumAnimationData {
  enum Axis { None, AxisX, AxisY, AxisZ };
  std::string name;
  bool bpmLink = true;       // times are beats, else seconds
  float timerDelay = 0.05f;  // how far some are early or late
  int rotationKind = None, moveKind0 = None, moveKind1 = None;
  float rotationRootRate = 0;                // 0 swings from the elbow, 1 from the hand
  float rotationAxisYOffset = 0;             // turns the swing towards the side, in degrees
  std::vector<vec2> rotationCurve;           // time and degrees
  std::vector<vec2> moveCurve0, moveCurve1;  // time and metres
  FIELDS(PsylliumAnimationData, name, bpmLink, timerDelay, rotationKind, rotationRootRate, rotationAxisYOffset,
         rotationCurve, moveKind0, moveCurve0, moveKind1, moveCurve1)
};

class PsylliumAnimation {
 public:
  struct Pose {
    vec3 up{0, 1, 0};  // where the stick points
    float rootRate = 0;
    vec3 move{0};  // of the hand
  };
  PsylliumAnimation();                                // those of the game
  explicit PsylliumAnimation(std::string_view json);  // names that come twice are logged; the first one counts

  int Find(std::string_view name) const;  // the first one for an empty name, -1 for an unknown one
  const PsylliumAnimationData& operator[](int index) const { return all_[size_t(index)].data; }
  Pose At(int index, double time) const;

 private:
  struct Movement {
    PsylliumAnimationData data;
    Curve rotation, moves[2];
  };
  void Add(PsylliumAnimationData data);
  std::vector<Movement> all_;
};
}  // namespace Live
