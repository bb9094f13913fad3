/*
 * Follows one name through adding, a refused duplicate, destruction of its object, and removal.
 */
#include "game/actions/framework/scene_object_cacher.h"

#include <gtest/gtest.h>

namespace Live {
TEST(SceneObjectCacher, FindsObjectsByTheirNamesWhileTheyExist) {
  const Ref<SceneObjectCacher> objects = SceneObjectCacher::Instance();
  const Ref<GameObject> lamp = GameObject::Make("Light 7");
  objects->AddSceneObject("lamp", lamp);
  EXPECT_EQ(objects->GetSceneObject("lamp"), lamp);
  EXPECT_ANY_THROW(objects->AddSceneObject("lamp", lamp));
  lamp->DestroyNow();
  // The entry outlives its object and yields an empty Ref, so the name must be deleted before it
  // is added again.
  EXPECT_FALSE(objects->GetSceneObject("lamp"));
  objects->DelSceneObject("lamp");
  objects->AddSceneObject("lamp", objects->Object());
  objects->Clear();
  EXPECT_FALSE(objects->GetSceneObject("lamp"));
  SceneObjectCacher::RemoveInstance();
}
}  // namespace Live
