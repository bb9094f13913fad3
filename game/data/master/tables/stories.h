// The tables of story episodes. The id of an episode is also the id of its script.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// An episode of the main story.
struct MasterMainStory {
  static constexpr std::string_view tableName = "master_main_story";
  int MainStoryId = 0;
  int ChapterNum = 0;
  int BgId = 0;         // the background picture of its chapter
  int EpisodeType = 0;  // 0: main, 1: side
  int EpisodeNum = 0;
  std::string MbHeaderId;
  std::string MbTitleId;
  std::string MbSummaryId;
  int VoiceFlag = 0;
  std::string MbUnlockTextId;
  int UnlockCondition1 = 0, UnlockTargetId1 = 0;
  int UnlockCondition2 = 0, UnlockTargetId2 = 0;
  int ContinuedFlag = 0;                              // it ends with "to be continued"
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // the reward for the first reading: ItemType, id, amount
  int64_t ReleaseTime = 0;                            // the episode is shown as "coming soon" until then

  std::string Header() const { return TextOf(MbHeaderId); }
  std::string Title() const { return TextOf(MbTitleId); }
  std::string Summary() const { return TextOf(MbSummaryId); }
  std::string UnlockText() const { return TextOf(MbUnlockTextId); }
  FIELDS(MasterMainStory, MainStoryId, ChapterNum, BgId, EpisodeType, EpisodeNum, MbHeaderId, MbTitleId, MbSummaryId,
         VoiceFlag, MbUnlockTextId, UnlockCondition1, UnlockTargetId1, UnlockCondition2, UnlockTargetId2, ContinuedFlag,
         RewardType, RewardId, RewardCount, ReleaseTime)
};

// An episode of an event's story.
struct MasterEventStory {
  static constexpr std::string_view tableName = "master_event_story";
  int EventStoryId = 0;
  int EventId = 0;
  int EpisodeNum = 0;
  std::string MbTitleId;
  std::string MbSummaryId;
  std::string MbUnlockTextId;
  int UnlockCondition = 0;  // EventStoryUnlockCondition
  int UnlockTargetId = 0;
  int UnlockTargetNum = 0;  // the event points that unlock a chapter
  int VoiceFlag = 0;
  int ContinuedFlag = 0;                // it ends with "to be continued"
  int RewardType = 0, RewardCount = 0;  // the reward for the first reading: ItemType, amount; its id is 1

  std::string Title() const { return TextOf(MbTitleId); }
  std::string Summary() const { return TextOf(MbSummaryId); }
  std::string UnlockText() const { return TextOf(MbUnlockTextId); }
  FIELDS(MasterEventStory, EventStoryId, EventId, EpisodeNum, MbTitleId, MbSummaryId, MbUnlockTextId, UnlockCondition,
         UnlockTargetId, UnlockTargetNum, VoiceFlag, ContinuedFlag, RewardType, RewardCount)
};

// An episode about one idol, two idols or a card. The lists of all idols in it contain it.
struct MasterCharacterStory {
  static constexpr std::string_view tableName = "master_character_story";
  int CharacterStoryId = 0;
  std::string MbTitleId;
  std::string MbSummaryId;
  int Category = 0;  // CharacterStorySelect::Category
  int CharacterId1 = 0, CharacterId2 = 0, CharacterId3 = 0, CharacterId4 = 0, CharacterId5 = 0;  // 0: none
  std::string MbUnlockTextId;
  int TargetId = 0;  // the card that the episode belongs to
  int TargetArgument = 0;
  int VoiceFlag = 0;
  int ContinuedFlag = 0;                // it ends with "to be continued"
  int RewardType = 0, RewardCount = 0;  // the reward for the first reading: ItemType, amount; its id is 1
  int64_t ReleaseTime = 0;              // the episode is hidden until then

  std::string Title() const { return TextOf(MbTitleId); }
  std::string Summary() const { return TextOf(MbSummaryId); }
  std::string UnlockText() const { return TextOf(MbUnlockTextId); }
  FIELDS(MasterCharacterStory, CharacterStoryId, MbTitleId, MbSummaryId, Category, CharacterId1, CharacterId2,
         CharacterId3, CharacterId4, CharacterId5, MbUnlockTextId, TargetId, TargetArgument, VoiceFlag, ContinuedFlag,
         RewardType, RewardCount, ReleaseTime)
};

// The condition that unlocks a story.
struct MasterStoryUnlockCondition {
  static constexpr std::string_view tableName = "master_story_unlock_condition";
  int UnlockId = 0;
  int UnlockType = 0;
  int TargetId1 = 0, TargetId2 = 0, TargetId3 = 0, TargetId4 = 0, TargetId5 = 0;
  int TargetValue = 0;
  FIELDS(MasterStoryUnlockCondition, UnlockId, UnlockType, TargetId1, TargetId2, TargetId3, TargetId4, TargetId5,
         TargetValue)
};
}  // namespace Live
