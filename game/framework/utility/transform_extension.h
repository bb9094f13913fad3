// Searches over all that is loaded, for set-up and never for each frame.
#pragma once

#include "engine/world.h"
#include "game/framework/words.h"

namespace VX::TransformExtension {
std::vector<Ref<GameObject>> FindRootObject();  // those that are active
// Each of them, followed by all below it, hidden ones too.
std::vector<Ref<GameObject>> GetAllHierachyGameObject();
inline std::vector<Ref<GameObject>> GetAllHierachyTransform() { return GetAllHierachyGameObject(); }
std::vector<Ref<GameObject>> GetAllChildrenGameObjects(const Ref<GameObject>& transform, bool containSelf);

template <class T> std::vector<Ref<T>> GetComponents(const std::vector<Ref<GameObject>>& roots) {
  std::vector<Ref<T>> all;
  for (const Ref<GameObject>& root : roots)
    for (const Ref<T>& found : root->GetAllBelow<T>(Search::All)) all.push_back(found);
  return all;
}
template <class T> std::vector<Ref<T>> GetComponents(const Ref<Scene>& scene) {
  return GetComponents<T>(scene->Roots());
}
template <class T> std::vector<Ref<T>> GetComponentAll() { return GetComponents<T>(FindRootObject()); }
}  // namespace VX::TransformExtension
