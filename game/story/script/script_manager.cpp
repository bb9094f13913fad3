#include "game/story/script/script_manager.h"

#include "game/framework/utility/string_utility.h"
#include "game/resources/loading/resource_manager.h"
#include "game/sound/sound_manager.h"

namespace Live {
std::string ScriptManager::AssetOf(const ScriptData& entry) {
  const auto number = [&](size_t parameter) {
    const bool isThere = parameter < entry.Parameter.size();
    return isThere ? HXBase::Utility::StringUtility::ParseInt(entry.Parameter[parameter]).value_or(0) : 0;
  };
  const std::string& command = entry.Command;
  if (command == "CharIn" || command == "CharSlideIn")
    return Format("character/chr_sp/chr_sp_{0:00000000}_{1}", number(0), number(3));
  if (command == "CharPosFree") return Format("character/chr_sp/chr_sp_{0:00000000}_1", number(0));
  if (command == "BG") return Format("background/background_{0:00}", number(0));
  if (command == "CardBG") return Format("card/card_h/card_h_{0:00000000}", number(0));
  return "";
}
std::vector<std::string> ScriptManager::MakeScriptAssetDownloadList(const std::string& scriptFileFullPath) {
  std::vector<std::string> assets;
  if (const auto file = Live::ScriptEngine::Read(scriptFileFullPath))
    for (const ScriptData& entry : file->Script)
      if (std::string asset = AssetOf(entry); !asset.empty()) assets.push_back(std::move(asset));
  return assets;
}
std::vector<std::string> ScriptManager::VoiceFiles() const {
  std::vector<std::string> keys = SoundManager::KeysOf(ScriptParam.VoiceSheet());
  const bool isThere = ScriptParam.IsVoiceFlag && VX::VX_ResourceManager::Instance()->ExistAssetOnServer(keys.front());
  return isThere ? keys : std::vector<std::string>();
}

Ref<Live::ScriptEngine> ScriptManager::EngineOf(const Ref<GameObject>& target) const {
  if (!target) return ScriptEngine;
  const Ref<Live::ScriptEngine> engine = target->Get<Live::ScriptEngine>();
  return engine ? engine : target->Add<Live::ScriptEngine>();
}

bool ScriptManager::StartCharacterMotionScript(Ref<GameObject> target, const Live::ScriptParam& script, int actionId) {
  const auto file = Live::ScriptEngine::Read(script.scriptFileFullPath);
  if (!Assert(target, "nobody does the action {0}", actionId)) return false;
  if (!file) return LogError("the script {0} cannot be read", script.scriptFileFullPath), false;
  const auto find = [&](std::string_view command) -> std::optional<size_t> {
    for (size_t i = file->Script.size(); i--;) {
      const auto& [name, parameters, source] = file->Script[i];
      if (name == command && !parameters.empty() && parameters[0] == std::to_string(actionId)) return i;
    }
    return {};
  };
  const auto first = find("3DCharActionStart"), last = find("3DCharActionEnd");
  if (!first || !last || *first > *last)
    return LogError("{0} has no action {1}", script.scriptFileFullPath, actionId), false;
  EngineOf(target)->CharacterScriptExecute(*file, *first, *last);
  return true;
}
}  // namespace Live
