// Fields that data names: "position", "rotation" and "scale" of an object, "Group.alpha" of one of its components.
#pragma once

#include "engine/object.h"

namespace engine {
struct FieldRef {
  Ref<Thing> owner;
  void* at = nullptr;
  const Type* type = nullptr;
  explicit operator bool() const { return bool(owner); }
};
FieldRef FindField(GameObject& object, std::string_view name);  // empty when it does not exist
}  // namespace engine
