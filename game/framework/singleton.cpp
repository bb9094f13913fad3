#include "game/framework/singleton.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/assets.h"
#include "engine/log.h"

namespace VX {
std::string ClassNameOf(const std::type_info& type) {
  const std::unique_ptr<char, void (*)(void*)> whole(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                     std::free);
  const std::string_view name = whole ? whole.get() : type.name();
  const size_t space = name.substr(0, name.find('<')).rfind("::");
  return std::string(space == name.npos ? name : name.substr(space + 2));
}

// The lists are never destroyed, because managers still exist when the program ends.
std::vector<SingletonBase*>& SingletonBase::list_ = *new std::vector<SingletonBase*>;
std::vector<Ref<SingletonBehaviourBase>>& SingletonBehaviourBase::list_ = *new std::vector<Ref<SingletonBehaviourBase>>;

// Removing a manager may also remove others.
template <class List> static void RemoveAll(const List& list) {
  for (size_t i = list.size(); i-- > 0;)
    if (i < list.size() && list[i]) list[i]->Remove();
}
void SingletonBase::RemoveAllSingleton() { RemoveAll(list_); }
void SingletonBehaviourBase::RemoveAllSingleton() { RemoveAll(list_); }

void SingletonBase::Register() {
  Assert(std::find(list_.begin(), list_.end(), this) == list_.end(), "it is registered already");
  list_.push_back(this);
}
void SingletonBase::Unregister() { std::erase(list_, this); }

void SingletonBehaviourBase::Awake() {
  Slot* slot = OwnSlot();
  const std::string className = ClassNameOf(typeid(*this));
  if (!slot) LogError("{0} cannot be registered", className);
  else if (Assert(!slot->instance, "there is an instance of {0} already", className)) return RegisterInstance(*slot);
  Object()->DestroyNow();
}

void SingletonBehaviourBase::RegisterInstance(Slot& slot) {
  const std::string path = PrefabPath();
  if (!path.empty() && !slot.prefabLoaded) {
    slot.prefabLoaded = true;  // the copy calls this function too, and becomes the instance
    const Ref<GameObject> prefab = BuiltIn<GameObject>(path);
    if (Assert(prefab, "there is no template {0}", path)) Assert(Copy(prefab), "there is no copy of {0}", path);
    return Object()->DestroyNow();
  }
  Object()->KeepBeyondScenes();
  slot.instance = this;
  isRegistered_ = true;
  OnInitialize();
  Assert(std::find(list_.begin(), list_.end(), this) == list_.end(), "it is registered already");
  list_.emplace_back(this);
}

void SingletonBehaviourBase::OnDestroy() {
  if (!isRegistered_ || OwnSlot()->isQuitting) return;
  std::erase_if(list_, [&](const auto& one) { return one.Meant(this); });
  // Instance returns this manager until OnFinalize has ended.
  Slot& slot = *OwnSlot();
  const Ref<SingletonBehaviourBase> next = std::exchange(slot.instance, this);
  OnFinalize();
  if (next) slot.instance = next;  // was created after this manager was destroyed, in the same frame
  else slot = {};
}

void SingletonBehaviourBase::OnApplicationQuit() {
  if (Slot* slot = OwnSlot()) slot->isQuitting = true;
}
}  // namespace VX
