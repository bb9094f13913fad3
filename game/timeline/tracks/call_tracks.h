// Tracks that call: methods of components, or whoever listens to the timeline.
#pragma once

#include "engine/value.h"
#include "game/timeline/track.h"

namespace Pavorine {
struct PVEventParameter {
  Value value;        // a number, a text, a list ...
  Ref<Thing> object;  // or an object, a component or an asset
  FIELDS(PVEventParameter, value, object)
  Value ToObject() const { return object ? Value(object) : value; }
};
struct PVEventKey : PVKey {
  std::string methodName;                    // a registered method
  std::string componentName;                 // only on components of this class; empty: on all that have the method
  std::vector<PVEventParameter> parameters;  // without componentName only the first one is passed
  FIELDS_OF(PVEventKey, PVKey, methodName, componentName, parameters)
};
// Calls methods of the target's components. See engine/field_ref.h for those that take several parameters.
//
//   {"frame": 1, "methodName": "Ring", "parameters": [{"value": 3}]},
//   {"frame": 31, "methodName": "Swing", "componentName": "Bell", "parameters": [{"value": 2}, {"object": "../Rope"}]}
class PVEventTrack : public KeyedTrack<PVEventKey> {
  FIELDS_OF(PVEventTrack, KeyedTrack<PVEventKey>)

 public:
  std::string_view GetTrackType() const override { return "Event"; }
  bool CanTween() const override { return false; }
  void EachTarget(const SeeTarget& see) override;
  bool VerifyComponents(GameObject& object, bool adds) const override;
  void Pass(const Passage& passage) override;

 private:
  std::string TextOf(const PVKey& key) const override;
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
