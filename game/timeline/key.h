// The keys of a track, and how its value gets from one to the next.
#pragma once

#include <memory>

#include "engine/fields.h"
#include "engine/value.h"

namespace Pavorine {
using namespace engine;

// Documents may store these as numbers, so their order must not change.
enum class KeyEase {
  Old = -1,  // the keys of old takes that do not move on
  // clang-format off
  Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
  InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
  Custom, InStrong, OutStrong, InOutStrong
  // clang-format on
};
NAMES(KeyEase, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
      OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
      InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce, Custom,
      InStrong, OutStrong, InOutStrong)

// Curve: positions go through the keys behind this one without a corner. Other values move as with Linear. None: the
// value stays until the next key.
enum class Interpolation { Curve, Linear, None };
NAMES(Interpolation, Curve, Linear, None)

struct PVKey {
  int frame = 1;  // the first frame of a take is 1
  Interpolation interp = Interpolation::Curve;
  KeyEase easeType = KeyEase::Linear;
  float amplitude = 0;               // of Elastic, and the overshoot of Back
  float period = 0;                  // of Elastic, in seconds; 0: 0.3 of the way
  std::vector<vec4> customEase;      // of Custom: time, value, slope before it, slope behind it; from (0, 0) to (1, 1)
  std::shared_ptr<Curve> easeCurve;  // the same, made by Prepare
  FIELDS(PVKey, frame, interp, easeType, amplitude, period, customEase, Unstored(easeCurve))

  bool CanTween() const { return interp != Interpolation::None; }
  // When the key begins, in seconds since the start of the take.
  float GetWaitTime(int frameRate) const { return float(frame - 1) / float(frameRate); }
  // The share of the way to the next key after a share of the time. Some eases leave 0 to 1 for a while.
  float EaseAt(float share, float seconds) const;
  bool SetEaseType(KeyEase ease);  // false: it has been so before
  void Prepare();                  // after its members have changed
};
}  // namespace Pavorine
