#include "game/timeline/tracks/call_tracks.h"

#include "engine/field_ref.h"
#include "game/framework/utility/reflection_utility.h"
#include "game/timeline/timeline_data.h"

namespace Pavorine {
REGISTER(PVEventTrack)
REGISTER(PVTriggerTrack)

void PVEventTrack::EachTarget(const SeeTarget& see) {
  KeyedTrack::EachTarget(see);
  std::string noPath;
  for (PVEventKey& key : keys)
    for (auto& [value, thing] : key.parameters) {
      const Ref<Component> component = thing.As<Component>();
      const Ref<GameObject> before = component ? component->Object() : thing.As<GameObject>();
      Ref<GameObject> object = before;
      if (!before || (see(object, noPath), !object || object == before)) continue;
      if (!component) thing = object;
      for (const Ref<Component>& other : object->GetAll<Component>())
        if (component && ClassName(*other) == ClassName(*component)) thing = other;
    }
}
bool PVEventTrack::VerifyComponents(GameObject& object, bool adds) const {
  return std::ranges::all_of(keys, [&](const PVEventKey& key) {
    return key.componentName.empty() || HasComponent(object, key.componentName, adds);
  });
}
std::string PVEventTrack::TextOf(const PVKey& key) const {
  std::string text;
  const auto& event = static_cast<const PVEventKey&>(key);
  for (const PVEventParameter& parameter : event.parameters)
    AddToList(text, VX::Common::ReflectionUtility::ToString(parameter.ToObject()));
  return event.methodName + "(" + text + ")";
}
void PVEventTrack::Pass(const Passage& passage) {
  EachPassed(passage, [this](const PVEventKey& key) {
    if (!target) return;
    Value::List all;
    for (const PVEventParameter& parameter : key.parameters) all.push_back(parameter.ToObject());
    const Value first = all.empty() ? Value() : all[0];
    if (key.componentName.empty()) return void(target->Send(key.methodName, first));
    for (const Ref<Component>& component : target->GetAll<Component>())
      if (component && ClassName(*component) == key.componentName)
        Send(*component, key.methodName, all.size() > 1 ? Value(all) : first);
  });
}

void PVTriggerTrack::Pass(const Passage& passage) {
  EachPassed(passage, [this](const PVTriggerKey& key) {
    TimelineData::Trigger(*this, key, {key.valueString, key.valueInt, key.valueFloat, {}});
  });
}
}  // namespace Pavorine
