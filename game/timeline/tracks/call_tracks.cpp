#include "game/timeline/tracks/call_tracks.h"

#include "game/timeline/timeline_data.h"

namespace Pavorine {
REGISTER(PVEventTrack)
REGISTER(PVTriggerTrack)

void PVEventTrack::Pass(const Passage& passage) {
  EachPassed(passage, [this](const PVEventKey& key) {
    if (!target) return;
    if (key.value.IsNone()) target->Send(key.methodName);
    else target->Send(key.methodName, key.value);
  });
}
void PVTriggerTrack::Pass(const Passage& passage) {
  const Ref<PVTakeData> take = Object()->GetAbove<PVTakeData>();
  const Ref<TimelineData> timeline = Object()->GetAbove<TimelineData>();
  EachPassed(passage, [&](const PVTriggerKey& key) {
    if (take && timeline) timeline->TakeTrigger(*take, key);
  });
}
}  // namespace Pavorine
