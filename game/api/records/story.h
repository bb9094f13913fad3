// Endpoints of stories. Each request also reports the tips that the player has read in the story.
#pragma once

#include "game/api/records/data/items.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("story/itemunlock", RequestStoryItemUnlock, ResponseStoryItemUnlock)
struct RequestStoryItemUnlock {
  int EventStoryId = 0;
  int ItemId = 0;  // the item that is spent to unlock the story
  FIELDS(RequestStoryItemUnlock, EventStoryId, ItemId)
};
struct ResponseStoryItemUnlock {
  int Result = 0;
  List<PlayerEventStory> PlayerEventStoryList;
  List<PlayerItem> PlayerItemList;
  FIELDS(ResponseStoryItemUnlock, Result, PlayerEventStoryList, PlayerItemList)
};

ENDPOINT("story/readmain", RequestStoryReadMain, ResponseStoryReadMain)
struct RequestStoryReadMain {
  int ReadMainStoryId = 0;
  std::vector<int> ReadTipsIdList;
  FIELDS(RequestStoryReadMain, ReadMainStoryId, ReadTipsIdList)
};
struct ResponseStoryReadMain {
  int Result = 0;
  List<PlayerMainStory> PlayerMainStoryList;
  List<int> UnlockMusicIdList;
  int ChapterReadRewardNo = 0, ChapterReadRewardCount = 0;
  int FirstReadRewardFlag = 0, FirstReadRewardCount = 0;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseStoryReadMain, Result, PlayerMainStoryList, UnlockMusicIdList, ChapterReadRewardNo,
         ChapterReadRewardCount, FirstReadRewardFlag, FirstReadRewardCount, MissionClearPopupInfoList)
};

ENDPOINT("story/readcharacter", RequestStoryReadCharacter, ResponseStoryReadCharacter)
struct RequestStoryReadCharacter {
  int ReadCharacterStoryId = 0;
  std::vector<int> ReadTipsIdList;
  FIELDS(RequestStoryReadCharacter, ReadCharacterStoryId, ReadTipsIdList)
};
struct ResponseStoryReadCharacter {
  int Result = 0;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  int FirstReadRewardFlag = 0;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseStoryReadCharacter, Result, PlayerCharacterStoryList, FirstReadRewardFlag, MissionClearPopupInfoList)
};

ENDPOINT("story/readevent", RequestStoryReadEvent, ResponseStoryReadEvent)
struct RequestStoryReadEvent {
  int ReadEventStoryId = 0;
  std::vector<int> ReadTipsIdList;
  FIELDS(RequestStoryReadEvent, ReadEventStoryId, ReadTipsIdList)
};
struct ResponseStoryReadEvent {
  int Result = 0;
  List<PlayerEventStory> PlayerEventStoryList;
  int FirstReadRewardFlag = 0;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseStoryReadEvent, Result, PlayerEventStoryList, FirstReadRewardFlag, MissionClearPopupInfoList)
};
}  // namespace Live::Api
