#include "game/timeline/target.h"

#include "engine/world.h"

namespace Pavorine::PVUtil {
static std::string_view TakeName(std::string_view& path) {
  const std::string_view name = path.substr(0, path.find('/'));
  path.remove_prefix(std::min(name.size() + 1, path.size()));
  return name;
}
static Ref<GameObject> FindRoot(std::string_view name) {
  for (const Ref<GameObject>& root : World::Roots())
    if (root->name == name) return root;
  return nullptr;
}

Ref<GameObject> GetTarget(const Ref<GameObject>& root, std::string_view path) {
  if (!root || path.empty() || path == ".") return path.empty() ? nullptr : root;
  if (path == "..") return root->Parent();
  if (path.starts_with("../")) return GetTarget(root->Parent(), path.substr(3));
  if (!path.starts_with('/')) return root->Child(path);
  path.remove_prefix(1);
  const Ref<GameObject> top = FindRoot(TakeName(path));
  return !top || path.empty() ? top : top->Child(path);
}

std::string GetPath(const Ref<GameObject>& root, const Ref<GameObject>& target) {
  if (!target) return "";
  if (target == root) return ".";
  std::string path = target->name;
  for (Ref<GameObject> above = target->Parent(); above != root; above = above->Parent()) {
    if (!above) return "/" + path;
    path.insert(0, above->name + "/");
  }
  return path;
}

std::vector<Ref<GameObject>> CreateTarget(const Ref<GameObject>& root, std::string_view path) {
  std::vector<Ref<GameObject>> made;
  if (path.empty() || path == ".") return made;
  Ref<GameObject> at = root;
  if (path.starts_with('/')) {
    path.remove_prefix(1);
    const std::string_view name = TakeName(path);
    at = FindRoot(name);
    if (!at) made.push_back(at = GameObject::Make(std::string(name)));
  }
  while (!path.empty()) {
    const std::string_view name = TakeName(path);
    const bool isUp = name == "..";
    const Ref<GameObject> next = isUp ? at->Parent() : at->Child(name);
    if (isUp && !next) break;
    if (next) at = next;
    else made.push_back(at = GameObject::Make(std::string(name), at));
  }
  return made;
}
}  // namespace Pavorine::PVUtil
