#include "game/story/script/script_param.h"

#include "game/data/settings/region_const.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
const ScriptKind& KindOf(ScriptType type) {
  using enum MessageManager::LoadMessageType;
  static constexpr ScriptKind kinds[] = {
      {""},
      {"test"},
      {"char"},
      {"ascm", "story_001_main", "ascm_", MainStoryMessage},
      {"ascs", "story_002_sub", "ascs_", SubStoryMessage},
      {"ascc", "story_003_character", "ascc_", CharacterStoryMessage},
      {"ascp", "story_004_coupling", "ascc_", CouplingStoryMessage},  // with voices like those of one idol
      {"tutorial", "story_006_tutorial", "tutorial_", Tutorial},
      {"asce", "story_005_event", "asce_", EventStory},
  };
  const auto at = size_t(type);
  return kinds[at < std::size(kinds) ? at : 0];
}

ScriptParam::ScriptParam(Live::ScriptType scriptType, const std::vector<int>& scriptId)
    : ScriptType(scriptType), StoryId(scriptId.empty() ? 0 : scriptId.front()) {
  std::string name = KindOf(scriptType).prefix;
  if (name.empty() || scriptId.empty()) {
    LogError("there is no script {0} with {1} numbers", NameOf(scriptType), scriptId.size());
    return;
  }
  for (const int id : scriptId)
    name += Format(scriptType == Live::ScriptType::Character ? "_{0:000}" : "_{0:00000000}", id);
  const std::string folder = "common/story/" + HXBase::Utility::StringUtility::ToLower(NameOf(scriptType)) + "/";
  const bool isJapanese = std::string_view(RegionConst::GetLanguageString()) == "ja";
  scriptFileFullPath = folder + name + ".json";
  scriptMessageFileName = name + (isJapanese ? "_jp.json" : "_tw.json");
  scriptMessageFileFullPath = folder + scriptMessageFileName;
}

std::string ScriptParam::VoiceSheet() const {
  const ScriptKind& kind = KindOf(ScriptType);
  const std::string sheet = kind.voicePrefix + Format("{0:00000000}", StoryId);
  return *kind.voiceFolder ? Format("voice/{0}/{1}/{1}", kind.voiceFolder, sheet) : "";
}
std::string ScriptParam::VoiceCue(const std::string& voice) const {
  if (voice.empty() || voice == "null") return "";
  return KindOf(ScriptType).voicePrefix + Format("{0:00000000}_", StoryId) + voice;
}
}  // namespace Live
