/*
 * Lists objects depth first, so a parent comes before its children and a child's whole subtree
 * before the next sibling.
 */
#include "game/framework/utility/transform_extension.h"

namespace VX::TransformExtension {
// Leaves out `object` itself, so each caller decides whether to add it first. The recursion ends
// at objects without children.
static void AddBelow(std::vector<Ref<GameObject>>& all, const Ref<GameObject>& object) {
  for (const Ref<GameObject>& child : object->Children()) {
    all.push_back(child);
    AddBelow(all, child);
  }
}

std::vector<Ref<GameObject>> FindRootObject() {
  std::vector<Ref<GameObject>> roots = World::Roots();
  // Only the root's own state is tested; inactive objects below an active root stay in the
  // results.
  std::erase_if(roots, [](const Ref<GameObject>& root) { return !root->IsActive(); });
  return roots;
}
std::vector<Ref<GameObject>> GetAllHierarchyGameObject() {
  std::vector<Ref<GameObject>> all;
  for (const Ref<GameObject>& root : FindRootObject()) {
    all.push_back(root);
    AddBelow(all, root);
  }
  return all;
}
std::vector<Ref<GameObject>> GetAllChildrenGameObjects(const Ref<GameObject>& transform, bool containSelf) {
  std::vector<Ref<GameObject>> all;
  if (containSelf) all.push_back(transform);
  AddBelow(all, transform);
  return all;
}
}  // namespace VX::TransformExtension
