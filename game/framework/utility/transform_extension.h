// Searches over all loaded scenes, or over one. They are too slow for every frame. World and GetAllBelow have the most
// common ones.
#pragma once

#include "engine/world.h"
#include "game/framework/words.h"

namespace VX::TransformExtension {
std::vector<Ref<GameObject>> FindRootObject();  // the active ones only
// Each root, followed by all objects below it, inactive ones included.
std::vector<Ref<GameObject>> GetAllHierarchyGameObject();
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
