// The timeline of the open scene, for scripts and tools. Without one, the log says so and nothing happens.
#pragma once

#include "game/timeline/timeline_data.h"

namespace Pavorine::TimelineFacade {
inline Ref<TimelineData> Animator() { return TimelineData::Global(); }
template <class... Taken>
void Call(void (TimelineData::*method)(Taken...), const std::type_identity_t<Taken>&... with) {
  if (const Ref<TimelineData> timeline = Animator()) (timeline.Get()->*method)(with...);
}

inline void Play(const std::string& take, bool loop = false) { Call(&TimelineData::Play, take, loop); }
inline void PlayFromTime(const std::string& take, float seconds, bool loop = false) {
  Call(&TimelineData::PlayAtTime, take, seconds, loop);
}
inline void PlayFromFrame(const std::string& take, float frame, bool loop = false) {
  Call(&TimelineData::PlayAtFrame, take, frame, loop);
}
inline void Stop() { Call(&TimelineData::Stop); }
inline void Pause() { Call(&TimelineData::Pause); }
inline void Resume() { Call(&TimelineData::Resume); }
inline void PreviewFrame(const std::string& take, float frame) { Call(&TimelineData::PreviewFrame, take, frame); }
inline void PreviewTime(const std::string& take, float seconds) { Call(&TimelineData::PreviewTime, take, seconds); }

inline bool IsPlaying() { return Animator() && Animator()->IsPlaying(); }
inline bool IsPaused() { return Animator() && Animator()->IsPaused(); }
inline double RunningTime() { return Animator() ? Animator()->RunningTime() : 0; }
inline float TotalTime() { return Animator() ? Animator()->TotalTime() : 0; }
inline std::string NowPlayingTake() {
  const Ref<PVTakeData> take = Animator() ? Animator()->Playing() : nullptr;
  return take ? take->Object()->name : "";
}
}  // namespace Pavorine::TimelineFacade
