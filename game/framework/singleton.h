// Managers of which only one exists. It is created at its first use:
//
//   class CharacterManager : public Singleton<CharacterManager> { ... };
//   CharacterManager::Instance()->Load(unit);
//
// A manager that needs an Update, tasks or objects is a component, which stays when scenes are unloaded:
//
//   class SoundManager : public SingletonBehaviour<SoundManager> { ... };
//   SoundManager::Instance()->PlaySe("tap");
//
// A manager that many files use is put together in its own one only:
//
//   extern template void VX::SingletonBehaviour<Live::SoundManager>::Create();  // in sound_manager.h, at the end
//   template void VX::SingletonBehaviour<Live::SoundManager>::Create();         // in sound_manager.cpp
//
// Managers set themselves up in OnInitialize, where Instance works already. Returning to the title screen removes most
// of them, and the next use creates new ones.
#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "engine/engine.h"
#include "game/framework/words.h"

namespace VX {
std::string ClassNameOf(const std::type_info& type);  // without its namespace

class SingletonBase : public Thing {
 public:
  static const std::vector<SingletonBase*>& SingletonList() { return list_; }  // in the order of their creation
  static void RemoveAllSingleton();                                            // newest first

  virtual void Remove() = 0;

 protected:
  virtual void OnInitialize() {}
  virtual void OnFinalize() {}
  void Register();
  void Unregister();

 private:
  static std::vector<SingletonBase*>& list_;
};

template <class T> class Singleton : public SingletonBase {
 public:
  // An exception from OnInitialize leaves this function. The next call returns the same object nevertheless.
  static Ref<T> Instance() {
    if (!instance_) Create();
    return instance_;
  }
  static bool Exist() { return instance_; }
  static void RemoveInstance() {
    if (instance_) static_cast<Singleton*>(instance_)->Remove();
  }
  // The memory is freed at the end of the frame, so the manager's own methods may call this.
  void Remove() override {
    Unregister();
    OnFinalize();
    instance_ = nullptr;
    EndWithFrame();
  }

 private:
  static void Create();
  static inline T* instance_ = nullptr;
};
template <class T> void Singleton<T>::Create() {
  instance_ = new T;
  static_cast<Singleton*>(instance_)->OnInitialize();
  static_cast<Singleton*>(instance_)->Register();
}

class SingletonBehaviourBase : public Component {
 public:
  // In the order of their creation.
  static const std::vector<Ref<SingletonBehaviourBase>>& SingletonBehaviourList() { return list_; }
  static void RemoveAllSingleton();  // newest first

  virtual void Remove() { Object()->DestroyNow(); }

  void Awake() override;
  void OnDestroy() override;
  void OnApplicationQuit() override;

 protected:
  // The path of a built-in template with this component. Without one the manager gets an empty object.
  virtual std::string PrefabPath() const { return {}; }
  virtual void OnInitialize() {}
  virtual void OnFinalize() {}

  struct Slot {
    Ref<SingletonBehaviourBase> instance;
    bool prefabLoaded = false, isQuitting = false;
  };

 private:
  virtual Slot* OwnSlot() = 0;  // null if the template parameter is another class
  void RegisterInstance(Slot& slot);

  bool isRegistered_ = false;
  static std::vector<Ref<SingletonBehaviourBase>>& list_;
};

template <class T> class SingletonBehaviour : public SingletonBehaviourBase {
 public:
  // Empty while the program ends, or if the manager could not be created.
  static Ref<T> Instance() {
    if (!slot_.instance && !slot_.isQuitting) Create();
    return static_cast<T*>(slot_.instance.Get());
  }
  static bool Exist() { return bool(slot_.instance); }
  static void RemoveInstance() {
    if (Exist()) slot_.instance->Remove();
  }

 private:
  static void Create();
  Slot* OwnSlot() final { return dynamic_cast<T*>(this) ? &slot_ : nullptr; }
  static inline Slot slot_;
};
template <class T> void SingletonBehaviour<T>::Create() {
  if (slot_.instance.HasEnded()) slot_.prefabLoaded = false;
  GameObject::Make(ClassNameOf(typeid(T)))->template Add<T>();
}
}  // namespace VX
