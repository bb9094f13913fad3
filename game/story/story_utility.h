// Opens stories, and tells the screens that offer them which ones are open.
//
//   StoryUtility::ExecuteAdventure(StoryCategory::Main, 4, {.isVoice = true});
//
// The player reads and comes back. The rewards are in ScriptManager::Instance()->ScriptParam then (main and
// side stories), and in PlayerData::StoryFirstReadBonusInfo (stories of members and events). Which stories he may
// read, and has read, the server says: PlayerData::PlayerMainStoryList and its two neighbours have a state for each.
#pragma once

#include <string>

#include "game/api/records/data/story_state.h"
#include "game/data/session/choice.h"
#include "game/data/session/player_data.h"
#include "game/story/script/script_param.h"

namespace Live {
struct AdventureOptions {
  bool isVoice = false;
  std::string endSceneName;    // where it leads; empty: back
  bool toBeContinued = false;  // the end says so
  bool IsDefaultReturn() const { return endSceneName.empty(); }
};
struct StoryVoiceFilePathInfo {
  std::string scriptType, scriptName;  // the folder of its kind, and the name of its files
};
struct WithoutVoices : Choice<bool> {};

namespace StoryUtility {
void ExecuteAdventure(StoryCategory category, int storyId, const AdventureOptions& options);
void PrepareAdventure(StoryCategory category, int storyId, const AdventureOptions& options);  // for AdventureScene
ScriptType ConvertToScriptType(StoryCategory category);

bool ReadsWithVoices(StoryCategory category, int storyId);
StoryVoiceFilePathInfo CreateVoiceFilePathInfo(StoryCategory category, int storyId);
// The size of its voices, like "1.3MB"; empty when it has none.
std::string GetVoiceFileSize(StoryCategory category, int storyId);

// Keys for stories of events that are over.
int GetHasStoryReleaseItemCount();
int FindHasStoryReleaseItemId();  // one that the player has; 0: none
}  // namespace StoryUtility
}  // namespace Live
