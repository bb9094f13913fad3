// Downloaded lists of scenes with special rules, for the code that changes scenes.
//
//   VX_ResourceManager::Instance()->LoadAsset<TextFile>(SceneSettingConstObject::ResObject(), Object(),
//                                                       SceneSettingConstObject::Take);
#pragma once

#include <string>
#include <vector>

#include "game/resources/res_object.h"

namespace Live {
struct SceneSettingConstObject {
  std::vector<std::string> commonBgScene;     // stand before the same background
  std::vector<std::string> ignoreSceneStack;  // the way back leads past them
  FIELDS(SceneSettingConstObject, commonBgScene, ignoreSceneStack)

  static VX::VX_ResObject ResObject();
  static void Take(Ref<TextFile> file);
  static const SceneSettingConstObject* Instance();  // none until it is there
};
}  // namespace Live
