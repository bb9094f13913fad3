// The base of managers that hold the data of one area of the game. They are destroyed when the player enters another
// area:
//
//   class CardDataHolder : public CategorySingleton<CardDataHolder> {
//     SceneMenuType sceneMenuType() const override { return SceneMenuType::Card; }
//   };
#pragma once

#include "game/app/flow/game_manager.h"

namespace Live {
struct ICategorySingleton {
  virtual void Check() = 0;  // destroys the manager if the active scene belongs to another area
};
void CheckCategorySingletons();  // called after each scene change

template <class T> class CategorySingleton : public VX::SingletonBehaviour<T>, public ICategorySingleton {
 public:
  void Check() override {
    const SceneMenuType now = GameManager::Instance()->sceneMenuType, mine = sceneMenuType();
    if (now == mine || now == SceneMenuType::AnyType || mine == SceneMenuType::AnyType)
      return ChangeCategoryToSurvival();
    ChangeCategoryToDestroy();
    VX::SingletonBehaviour<T>::RemoveInstance();
  }

 protected:
  virtual SceneMenuType sceneMenuType() const = 0;
  virtual void ChangeCategoryToDestroy() {}
  virtual void ChangeCategoryToSurvival() {}
};
}  // namespace Live
