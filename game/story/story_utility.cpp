#include "game/story/story_utility.h"

#include "game/app/flow/game_manager.h"
#include "game/data/player/item_data.h"
#include "game/data/session/player_data.h"
#include "game/resources/file_manager.h"
#include "game/sound/sound_manager.h"
#include "game/story/script/script_manager.h"

namespace Live {
ScriptType StoryUtility::ConvertToScriptType(StoryCategory category) {
  switch (category) {
    case StoryCategory::Main: return ScriptType::MainStory;
    case StoryCategory::Sub: return ScriptType::SubStory;
    case StoryCategory::Character: return ScriptType::CharacterStory;
    case StoryCategory::Event: return ScriptType::EventStory;
    default: return ScriptType::None;
  }
}

void StoryUtility::ExecuteAdventure(StoryCategory category, int storyId, const AdventureOptions& options) {
  PrepareAdventure(category, storyId, options);
  GameManager::Instance()->ChangeScene("AdventureScene");
}
void StoryUtility::PrepareAdventure(StoryCategory category, int storyId, const AdventureOptions& options) {
  ScriptParam& param = ScriptManager::Instance()->ScriptParam;
  param = ScriptParam(ConvertToScriptType(category), {storyId});
  param.IsVoiceFlag = options.isVoice;
  // The way back does not know stories, so that nobody comes into one again.
  param.EndSceneName = options.IsDefaultReturn() ? GameManager::Instance()->CurrentSceneName() : options.endSceneName;
  param.ToBeContinued = options.toBeContinued;
}

// Until the player has chosen, a story has its voices unless they would be downloaded against his settings.
bool StoryUtility::ReadsWithVoices(StoryCategory category, int storyId) {
  const ScriptParam script(ConvertToScriptType(category), {storyId});
  const bool isUsual = LocalDataManager::Settings().isVoiceDownload || SoundManager::IsOnDevice(script.VoiceSheet());
  return !Chosen<WithoutVoices>({!isUsual, isUsual});
}
// Side stories have odd numbers, wherever they are listed.
StoryVoiceFilePathInfo StoryUtility::CreateVoiceFilePathInfo(StoryCategory category, int storyId) {
  if (category == StoryCategory::Main || category == StoryCategory::Sub)
    category = storyId % 2 ? StoryCategory::Sub : StoryCategory::Main;
  const ScriptKind& kind = KindOf(ConvertToScriptType(category));
  return {kind.voiceFolder, *kind.voiceFolder ? kind.voicePrefix + Format("{0:00000000}", storyId) : ""};
}
std::string StoryUtility::GetVoiceFileSize(StoryCategory category, int storyId) {
  const auto [folder, name] = CreateVoiceFilePathInfo(category, storyId);
  const std::string key = Format("by_platform/sound/voice/{0}/{1}/{1}.bank", folder, name);
  const auto* const file = ServerFileManager::Instance()->GetData(key);
  return file ? Format("{0:F1}MB", double(file->size) / 1e6) : "";
}

// ---- keys

template <class Work> static void ForEachKey(Work work) {
  for (const auto& item : Player().ItemList())
    if (item->ItemType == ItemType::StoryRelease && item->Count > 0) work(*item);
}
int StoryUtility::GetHasStoryReleaseItemCount() {
  int count = 0;
  ForEachKey([&](const ItemData& key) { count += key.Count; });
  return count;
}
int StoryUtility::FindHasStoryReleaseItemId() {
  int id = 0;
  ForEachKey([&](const ItemData& key) { id = id ? id : key.ItemId; });
  return id;
}
}  // namespace Live
