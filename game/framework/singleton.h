// Managers of which there is only one, made at first use:
//
//   class CharacterManager : public Singleton<CharacterManager> { ... };
//   CharacterManager::Instance()->Load(unit);
//
// One that needs frames, tasks or objects of its own is a component, and outlives the scenes:
//
//   class SoundManager : public SingletonBehaviour<SoundManager> { ... };
//   SoundManager::Instance()->PlaySe("tap");
//
// What they set up they do in OnInitialize, which may use Instance already. The way back to the title removes most of
// them; the next use makes them anew.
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
  static const std::vector<SingletonBase*>& SingletonList() { return list_; }  // in the order in which they were made
  static void RemoveAllSingleton();                                            // the last one first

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
  // When OnInitialize throws, so does this; the next call gives the same object as it is.
  static Ref<T> Instance() {
    if (!instance_) {
      instance_ = new T;
      static_cast<Singleton*>(instance_)->OnInitialize();
      static_cast<Singleton*>(instance_)->Register();
    }
    return instance_;
  }
  static bool Exist() { return instance_; }
  static void RemoveInstance() {
    if (instance_) static_cast<Singleton*>(instance_)->Remove();
  }
  // Its memory goes at the end of the frame, so that its own methods may call this.
  void Remove() override {
    Unregister();
    OnFinalize();
    instance_ = nullptr;
    EndWithFrame();
  }

 private:
  static inline T* instance_ = nullptr;
};

class SingletonBehaviourBase : public Component {
 public:
  // In the order in which they were made.
  static const std::vector<Ref<SingletonBehaviourBase>>& SingletonBehaviourList() { return list_; }
  static void RemoveAllSingleton();  // the last one first

  virtual void Remove() { Object()->DestroyNow(); }

  void Awake() override;
  void OnDestroy() override;
  void OnApplicationQuit() override;

 protected:
  // A built-in template that carries this class, and is copied in place of a bare object.
  virtual std::string PrefabPath() const { return {}; }
  virtual void OnInitialize() {}
  virtual void OnFinalize() {}

  struct Slot {
    Ref<SingletonBehaviourBase> instance;
    bool prefabLoaded = false, isQuitting = false;
  };

 private:
  virtual Slot* OwnSlot() = 0;  // none when the class has named another one as its own
  void RegisterInstance(Slot& slot);

  bool isRegistered_ = false;
  static std::vector<Ref<SingletonBehaviourBase>>& list_;
};

template <class T> class SingletonBehaviour : public SingletonBehaviourBase {
 public:
  // None when the program ends, or when nothing could be made.
  static Ref<T> Instance() {
    if (!slot_.instance && !slot_.isQuitting) {
      if (slot_.instance.HasEnded()) slot_.prefabLoaded = false;
      GameObject::Make(ClassNameOf(typeid(T)))->Add<T>();
    }
    return static_cast<T*>(slot_.instance.Get());
  }
  static bool Exist() { return bool(slot_.instance); }
  static void RemoveInstance() {
    if (Exist()) slot_.instance->Remove();
  }

 private:
  Slot* OwnSlot() final { return dynamic_cast<T*>(this) ? &slot_ : nullptr; }
  static inline Slot slot_;
};
}  // namespace VX
