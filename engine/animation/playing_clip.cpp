#include "engine/animation/playing_clip.h"

#include <algorithm>
#include <cmath>

namespace engine {
float PlayingClip::PoseTime() const {
  const double length = Length();
  if (!loops || length <= 0) return float(std::clamp(time, 0.0, length));
  const double in = std::fmod(time, length);
  return float(in < 0 ? in + length : in);
}

void PlayingClip::Advance(double seconds) {
  if (std::exchange(isFresh, false)) return;
  time += seconds;
  if (share < 1) share = fadeSeconds > 0 ? std::min(share + float(std::abs(seconds)) / fadeSeconds, 1.0f) : 1;
}

void PlayingClip::CallMethods(const Ref<GameObject>& object, double from, bool isFirst) const {
  if (!clip || clip->calls.empty()) return;
  const Ref<Clip> whole = clip;
  const double to = time, length = Length();
  const bool repeats = loops && length > 0;
  for (double round = repeats ? std::floor(from / length) : 0; round * length <= to; ++round) {
    for (size_t i = 0; whole && i < whole->calls.size(); ++i) {
      const Clip::Call& call = whole->calls[i];
      const double at = call.time + round * length;
      if (at > to || (isFirst ? at < from : at <= from)) continue;
      if (!object) return;
      object->Send(std::string(call.method), Value(call.value));
    }
    if (!repeats) return;
  }
}

void AdvanceAll(std::vector<PlayingClip>& playing, double seconds) {
  for (PlayingClip& one : playing) one.Advance(seconds);
  size_t covering = playing.size();
  while (covering > 0 && playing[covering - 1].share < 1) --covering;
  if (covering > 1) playing.erase(playing.begin(), playing.begin() + ptrdiff_t(covering - 1));
}
}  // namespace engine
