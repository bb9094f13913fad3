// Short helpers for callbacks, lists and objects.
#pragma once

#include <memory>
#include <optional>

#include "engine/object.h"
#include "game/framework/words.h"

namespace VX::VX_ActionUtility {
// Calls the action if it is set.
template <class Action, class... Args> void SafeCall(const Action& action, Args&&... args) {
  if (action) action(std::forward<Args>(args)...);
}
}  // namespace VX::VX_ActionUtility

// Records are values, so that any copy of them is a whole one. These also copy the objects behind pointers, which a
// copy of the pointers would share.
namespace DeepCopyExtension {
template <class T> std::shared_ptr<T> DeepCopy(const std::shared_ptr<T>& target) {
  return target ? std::make_shared<T>(*target) : nullptr;
}
template <class T> std::vector<std::shared_ptr<T>> DeepCopy(const std::vector<std::shared_ptr<T>>& target) {
  std::vector<std::shared_ptr<T>> copy;
  for (const std::shared_ptr<T>& object : target) copy.push_back(DeepCopy(object));
  return copy;
}
}  // namespace DeepCopyExtension

namespace HXBase::Extension::ListExtension {
// The elements of a list that may be absent. Objects behind pointers are shared.
template <class T> std::optional<std::vector<T>> ShallowCopy(const std::vector<T>* list, bool ifListIsNullWillNew) {
  if (list) return *list;
  return ifListIsNullWillNew ? std::optional(std::vector<T>()) : std::nullopt;
}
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
