// Short helpers for callbacks, lists and objects.
#pragma once

#include "engine/object.h"
#include "game/framework/words.h"

namespace VX::VX_ActionUtility {
// Calls the action if it is set.
template <class Action, class... Args> void SafeCall(const Action& action, Args&&... args) {
  if (action) action(std::forward<Args>(args)...);
}
}  // namespace VX::VX_ActionUtility

namespace HXBase::Extension::ListExtension {
// Returns the element at this index, or a default T if the list is shorter.
template <class T> T FindByOrder(const std::vector<T>& list, int order) {
  return order >= 0 && size_t(order) < list.size() ? list[size_t(order)] : T();
}
}  // namespace HXBase::Extension::ListExtension

namespace HXBase::Utility::CommonUtility {
// Returns the objects that still exist and have the class T.
template <class T, class Any> std::vector<Ref<T>> GetAnyObjects(const std::vector<Ref<Any>>& objects) {
  std::vector<Ref<T>> found;
  for (const Ref<Any>& object : objects)
    if (const Ref<T> meant = object.template As<T>()) found.push_back(meant);
  return found;
}
template <class T> Ref<T> CreateGameObjectWithAddComponent(std::string name = {}) {
  return GameObject::Make(std::move(name))->template Add<T>();
}
}  // namespace HXBase::Utility::CommonUtility
