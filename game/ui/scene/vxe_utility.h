// How actions reach the components that they work on:
//
//   if (const auto view = VXEUtility::GetComponentFromFsmOwner<ScrollView>(_view)) view->Scroll(*_index);
//   return Finished;
//
// When the object or the component is missing, the error is logged and the machine goes on.
#pragma once

#include "engine/log.h"
#include "engine/machine.h"
#include "game/framework/words.h"

namespace VX::VXEUtility {
template <class T> Ref<T> FindComponent(const Ref<GameObject>& object) {
  if (!Assert(object, "fsmGameObject.Value is null.")) return nullptr;
  const Ref<T> found = object->Get<T>();
  if (!found) LogError("{0}: findComponent is not found!", object->name);
  return found;
}
// The pattern with the values in place of {0}, {1} and so on.
std::string FormatValues(const std::string& pattern, const std::vector<AnyValue>& values);
template <class T> Ref<T> GetComponentFromFsmOwner(const OwnerObject& object) { return FindComponent<T>(*object); }
template <class T> Ref<T> GetComponentFromFsmGameObject(const In<Ref<GameObject>>& object) {
  return FindComponent<T>(*object);
}
}  // namespace VX::VXEUtility
