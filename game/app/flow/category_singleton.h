// Managers that hold the data of one area of the game. They end when the player comes to another area:
//
//   class CardDataHolder : public CategorySingleton<CardDataHolder> {
//     SceneMenuType sceneMenuType() const override { return SceneMenuType::Card; }
//   };
#pragma once

#include "game/app/flow/game_manager.h"

namespace Live {
struct ICategorySingleton {
  virtual void Check() = 0;  // whether its area is still that of the active scene
};
void CheckCategorySingletons();  // behind each change of scenes

template <class T> class CategorySingleton : public VX::SingletonBehaviour<T>, public ICategorySingleton {
 public:
  void Check() override {
    const SceneMenuType now = GameManager::Instance()->sceneMenuType;
    if (now == SceneMenuType::AnyType || now == sceneMenuType()) return ChangeCategoryToSurvival();
    ChangeCategoryToDestroy();
    VX::SingletonBehaviour<T>::RemoveInstance();
  }

 protected:
  virtual SceneMenuType sceneMenuType() const = 0;
  virtual void ChangeCategoryToDestroy() {}
  virtual void ChangeCategoryToSurvival() {}
};
}  // namespace Live
