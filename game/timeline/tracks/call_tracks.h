// Tracks that call: methods of components, or whoever listens to the timeline.
#pragma once

#include "game/timeline/track.h"

namespace Pavorine {
struct PVEventKey : PVKey {
  std::string methodName;  // a registered method
  Value value;             // its parameter, if it has one
  FIELDS_OF(PVEventKey, PVKey, methodName, value)
};
// Calls the method on all components of the target that have it.
class PVEventTrack : public KeyedTrack<PVEventKey> {
  FIELDS_OF(PVEventTrack, KeyedTrack<PVEventKey>)

 public:
  std::string_view GetTrackType() const override { return "Event"; }
  bool CanTween() const override { return false; }
  void Pass(const Passage& passage) override;
};

struct PVTriggerKey : PVKey {
  std::string valueString;
  int valueInt = 0;
  float valueFloat = 0;
  FIELDS_OF(PVTriggerKey, PVKey, valueString, valueInt, valueFloat)
};
// Calls TimelineData::TakeTrigger. It needs no target.
class PVTriggerTrack : public KeyedTrack<PVTriggerKey> {
  FIELDS_OF(PVTriggerTrack, KeyedTrack<PVTriggerKey>)

 public:
  std::string_view GetTrackType() const override { return "Trigger"; }
  bool CanTween() const override { return false; }
  void Pass(const Passage& passage) override;
};
}  // namespace Pavorine
