// The parameters of a story: the kind of its script, its numbers, the names of its files, and how it is shown.
//
//   ScriptParam param(ScriptType::MainStory, {4});
//   param.EndSceneName = "MainStoryScene";
#pragma once

#include <string>
#include <vector>

#include "game/data/texts/message_manager.h"

namespace Live {
enum class ScriptType {
  None,
  Test,
  Character,  // the actions of an idol at home and on her profile
  MainStory,
  SubStory,
  CharacterStory,
  CouplingStory,
  Tutorial,
  EventStory,
};
NAMES(ScriptType, None, Test, Character, MainStory, SubStory, CharacterStory, CouplingStory, Tutorial, EventStory)

// The common properties of all scripts of one type.
struct ScriptKind {
  const char* prefix;                               // of the names of its files
  const char *voiceFolder = "", *voicePrefix = "";  // where its voices are
  MessageManager::LoadMessageType messages = MessageManager::LoadMessageType::Test;
};
const ScriptKind& KindOf(ScriptType type);

class ScriptParam {
 public:
  ScriptParam() = default;
  // Most scripts have one number, which is also that of the story.
  ScriptParam(Live::ScriptType scriptType, const std::vector<int>& scriptId);

  Live::ScriptType ScriptType = Live::ScriptType::None;
  int StoryId = 0;
  std::string scriptFileFullPath;                                // asset keys
  std::string scriptMessageFileName, scriptMessageFileFullPath;  // in the player's language
  std::string VoiceSheet() const;                                // "voice/story_001_main/ascm_00000004/ascm_00000004"
  std::string VoiceCue(const std::string& voice) const;          // of a line; empty when it has none

  bool IsVoiceFlag = true;
  bool ToBeContinued = true;  // the end says so
  std::string EndSceneName;   // where the story leads; empty: home

  // The server's rewards for reading. The screens of the stories show them.
  std::vector<int> UnlockMusicIdList;
  int ChapterReadRewardNo = 0, ChapterReadRewardCount = 0;
  int FirstReadRewardFlag = 0, FirstReadRewardCount = 0;
};
}  // namespace Live
