// What data names outside of documents: classes, their fields and their methods.
#pragma once

#include "engine/value.h"

namespace engine {
// A class with a rectangle or a rotation among its fields includes this, and so does one that registers methods with
// other parameters than bool, int, float and std::string: a vector, a list, an object. Several parameters are the
// fields of one record, which data passes as a list.
template <> inline constexpr Type typeOf<Rect>{Type::Floats, 16, 4};
template <> inline constexpr Type typeOf<quat>{Type::Floats, 16, 4};
template <class T> T ArgumentOf(const Value& value) { return value.As<T>(); }

struct FieldRef {
  Ref<Thing> owner;
  void* at = nullptr;
  const Type* type = nullptr;
  explicit operator bool() const { return bool(owner); }
};
// A public member of an object, like "position", "rotation", "scale" or "size", or a field of one of its components,
// like "Group.alpha". After a change of "Group.enabled", SetEnabled has to follow. Empty when it does not exist.
FieldRef FindField(GameObject& object, std::string_view name);

std::string_view ClassName(const Component& component);                       // as it is registered
Ref<Component> AddComponent(GameObject& object, std::string_view className);  // none if there is no such class
bool CopyFields(const Component& from, Component& to);                        // false if their classes are not the same
bool Send(Component& component, std::string_view method, const Value& argument);  // false if it has no such method
}  // namespace engine
