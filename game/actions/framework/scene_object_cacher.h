// Objects of any scene by names that code gives them. World::Find knows them by their own names.
#pragma once

#include <map>

#include "engine/log.h"
#include "game/framework/singleton.h"

namespace Live {
class SceneObjectCacher final : public VX::SingletonBehaviour<SceneObjectCacher> {
 public:
  // Throws when the name is in use.
  void AddSceneObject(const std::string& name, Ref<GameObject> object) {
    if (!dictionary_.emplace(name, object).second) Fail(Format("there is an object \"{0}\" already", name));
  }
  void DelSceneObject(const std::string& name) { dictionary_.erase(name); }
  Ref<GameObject> GetSceneObject(const std::string& name) const {  // an empty Ref for an unknown name
    const auto found = dictionary_.find(name);
    return found == dictionary_.end() ? nullptr : found->second;
  }
  void Clear() { dictionary_.clear(); }

 private:
  std::map<std::string, Ref<GameObject>> dictionary_;
};
}  // namespace Live
