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
  std::vector<std::string> commonBgScene;     // scenes that share a background
  std::vector<std::string> ignoreSceneStack;  // scenes that the way back skips
  struct Substitute {
    std::string scene, backScene;
    FIELDS(Substitute, scene, backScene)
  };
  // Where the way back leads in place of a scene that it skips; without a name, to the one from which that was opened.
  std::vector<Substitute> substitutes;
  FIELDS(SceneSettingConstObject, commonBgScene, ignoreSceneStack, substitutes)

  static VX::VX_ResObject ResObject();
  static void Take(Ref<TextFile> file);
  static const SceneSettingConstObject* Instance();  // null until it is loaded
};
}  // namespace Live
