#include "game/timeline/key.h"

#include <cmath>

#include "engine/tween.h"

namespace Pavorine {
// The way in of the two families that have parameters here, but not in the engine.
static float Elastic(float t, float amplitude, float period, bool isMirrored) {
  if (t <= 0 || t >= 1) return t;
  constexpr float turn = 6.2831853f;
  float lag = amplitude > 1 ? period / turn * std::asin(1 / amplitude) : period / 4;
  if (isMirrored) lag = period / 2 - lag;  // else a way out would first go back
  return -std::max(amplitude, 1.0f) * std::exp2(10 * t - 10) * std::sin((t - 1 - lag) * turn / period);
}
static float Back(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }

// Makes the three eases of a family from the first: in, out, in and out.
template <class In> static float OneOfThree(int which, float t, In in) {
  if (which == 0) return in(t, false);
  if (which == 1) return 1 - in(1 - t, true);
  return t < 0.5f ? in(2 * t, false) / 2 : 1 - in(2 - 2 * t, true) / 2;
}

float PVKey::EaseAt(float share, float seconds) const {
  using enum KeyEase;
  if (easeType == Custom) return easeCurve ? easeCurve->At(share) : share;
  if (easeType >= InElastic && easeType <= InOutElastic) {
    const float relativePeriod = period > 0 && seconds > 0 ? period / seconds : 0.3f;
    return OneOfThree(int(easeType) - int(InElastic), share,
                      [&](float t, bool isMirrored) { return Elastic(t, amplitude, relativePeriod, isMirrored); });
  }
  if (easeType >= InBack && easeType <= InOutBack) {
    const float overshoot = amplitude * (easeType == InOutBack ? 1.525f : 1);
    return OneOfThree(int(easeType) - int(InBack), share, [&](float t, bool) { return Back(t, overshoot); });
  }
  // The engine has the others in the same order, and knows Strong as Quint.
  static_assert(int(Ease::InOutBounce) - int(Ease::Linear) == int(InOutBounce));
  if (easeType >= InStrong) return engine::EaseAt(Ease(int(Ease::InQuint) + int(easeType) - int(InStrong)), share);
  return engine::EaseAt(Ease(int(Ease::Linear) + int(easeType)), share);
}

bool PVKey::SetEaseType(KeyEase ease) {
  if (std::exchange(easeType, ease) == ease) return false;
  if (ease == KeyEase::Custom && customEase.empty()) customEase = {{0, 0, 1, 1}, {1, 1, 1, 1}};
  Prepare();
  return true;
}

void PVKey::Prepare() {
  if (easeType == KeyEase::Old) {
    easeType = KeyEase::Linear;
    interp = Interpolation::None;
  }
  easeCurve = nullptr;
  if (easeType != KeyEase::Custom || customEase.empty()) return;
  easeCurve = std::make_shared<Curve>();
  for (const vec4& key : customEase) easeCurve->keys.push_back({key.x, key.y, key.z, key.w});
}
}  // namespace Pavorine
