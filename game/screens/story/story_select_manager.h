// The open episodes of the main story, and the next one to read. The map shows them.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/data/session/choice.h"
#include "game/screens/story/common_story_data.h"

namespace Live {
class StorySelectManager : public InstantBehaviour<StorySelectManager>, public IUIRefresh {
  FIELDS_OF(StorySelectManager, InstantBehaviour<StorySelectManager>, Character)

 public:
  int CurrentChapterNum = 1;
  int CurrentEpisodeId = 0;  // the chosen one
  CommonStoryDataList CurrentEpisodeList;
  int CurrentFavoriteCharacter = 0;  // walks on the map
  bool IsInit = true;                // no story has been opened from here yet
  bool IsChangeChapter = false;      // for machines, to remember it
  Ref<GameObject> Character;         // her figure
  Ref<GameObject> StoryPlotPopup;    // the open page about a story

  void Awake() override;
  void Refresh() override;                            // chooses the episode that was read last, or else the next one
  void SetChapter(int chapter, int mainStoryId = 0);  // without this episode it chooses one
  const CommonStoryData* CurrentEpisode() const;
  int CurrentBackgroundNum() const;  // of the chapter
  bool IsLock(int index) const;      // of the chapter's episodes, counted from 0; also true when there is none
  int GetUnlockLength() const;       // the number of episodes of the chapter that have been read
  float GetUnlockRate() const;       // their share

  static std::vector<int> ChapterNums();
  static CommonStoryDataList EpisodesOf(int chapter);
  static StoryUtility::State GetState(int mainStoryId);
  static int NextMainStoryId();  // the newest unread one, or else the last one; never a side story. 0: none

  // The map opens there the next time. 0 forgets it.
  static void SetFocusMainStoryId(int mainStoryId);
  static int FocusMainStoryId();
};

// Leads to the story, and then to the named screen. Without a name that is the one that has opened the story, at the
// same place. The first function leaves the change of the scene to the caller.
void PrepareStory(const CommonStoryData& story, const std::string& endSceneName = "");
void ReadStory(const CommonStoryData& story, const std::string& endSceneName = "");
}  // namespace Live
