// The script that is being read, and the engine that carries it out:
//
//   ScriptManager::Instance()->ScriptParam = ScriptParam(ScriptType::MainStory, {4});
//   ScriptManager::Instance()->StartCharacterMotionScript(Object(), {ScriptType::Character, {3}}, 501);
#pragma once

#include "game/framework/singleton.h"
#include "game/story/script/script_engine.h"

namespace Live {
class ScriptManager final : public VX::SingletonBehaviour<ScriptManager> {
 public:
  Live::ScriptParam ScriptParam;  // the story to open; after reading, its rewards
  Ref<Live::ScriptEngine> ScriptEngine;

  // The pictures that a story shows. The first function tells one of an entry, or nothing.
  static std::string AssetOf(const ScriptData& entry);
  static std::vector<std::string> MakeScriptAssetDownloadList(const std::string& scriptFileFullPath);
  std::vector<std::string> VoiceFiles() const;  // of ScriptParam; none when it has no voices

  // Without a target the manager's own engine does it, with one that of the target, which gets it with its first
  // script.
  bool StartScript(const Ref<GameObject>& target = nullptr) {
    return EngineOf(target)->StartMainLoopExecute(ScriptParam);
  }
  void StopScript(const Ref<GameObject>& target = nullptr) { EngineOf(target)->StopMainLoopExecute(); }

  // Carries out an action of an idol at once, which leaves ScriptParam alone: a story may be about to open. The target
  // gets an engine for it. False: she does not know the action.
  bool StartCharacterMotionScript(Ref<GameObject> target, const Live::ScriptParam& script, int actionId);

 protected:
  void OnInitialize() override { ScriptEngine = Object()->Add<Live::ScriptEngine>(); }

 private:
  Ref<Live::ScriptEngine> EngineOf(const Ref<GameObject>& target) const;
};
}  // namespace Live
