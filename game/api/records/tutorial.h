// Endpoints of the tutorial, in the order of its steps. The server remembers the last finished step.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("tutorial/step_start", RequestTutorialStepStart, ResponseTutorialStepStart, Undisturbed)
struct RequestTutorialStepStart : EmptyRequest {};
struct ResponseTutorialStepStart : EmptyResponse {};

ENDPOINT("tutorial/step_opening_download", RequestTutorialStepOpeningDownload, ResponseTutorialStepOpeningDownload,
         Undisturbed)
struct RequestTutorialStepOpeningDownload : EmptyRequest {};
struct ResponseTutorialStepOpeningDownload : EmptyResponse {};

ENDPOINT("tutorial/step_opening_story", RequestTutorialStepOpeningStory, ResponseTutorialStepOpeningStory, Undisturbed)
struct RequestTutorialStepOpeningStory : EmptyRequest {};
struct ResponseTutorialStepOpeningStory : EmptyResponse {};

ENDPOINT("tutorial/step_liveplay_setting", RequestTutorialStepLiveplaySetting, ResponseTutorialStepLiveplaySetting,
         Undisturbed)
struct RequestTutorialStepLiveplaySetting : EmptyRequest {};
struct ResponseTutorialStepLiveplaySetting : EmptyResponse {};

ENDPOINT("tutorial/liveplay", RequestTutorialLivePlay, ResponseTutorialLivePlay, Undisturbed)
struct RequestTutorialLivePlay : EmptyRequest {};
struct ResponseTutorialLivePlay {
  int Result = 0;
  List<PlayerUnit> PlayerUnitList;
  List<PlayerCard> PlayerCardList;
  FIELDS(ResponseTutorialLivePlay, Result, PlayerUnitList, PlayerCardList)
};

ENDPOINT("tutorial/step_liveplay", RequestTutorialStepLiveplay, ResponseTutorialStepLiveplay, Undisturbed)
struct RequestTutorialStepLiveplay : EmptyRequest {};
struct ResponseTutorialStepLiveplay : EmptyResponse {};

ENDPOINT("tutorial/step_evolve_story", RequestTutorialStepEvolveStory, ResponseTutorialStepEvolveStory, Undisturbed)
struct RequestTutorialStepEvolveStory : EmptyRequest {};
struct ResponseTutorialStepEvolveStory : EmptyResponse {};

ENDPOINT("tutorial/step_evolve", RequestTutorialStepEvolve, ResponseTutorialStepEvolve, Undisturbed)
struct RequestTutorialStepEvolve : EmptyRequest {};
struct ResponseTutorialStepEvolve : EmptyResponse {};

ENDPOINT("tutorial/validate_name", RequestTutorialValidateName, ResponseTutorialValidateName, Undisturbed)
struct RequestTutorialValidateName {
  std::string Name;
  FIELDS(RequestTutorialValidateName, Name)
};
struct ResponseTutorialValidateName {
  int Result = 0;
  std::optional<int> Status;  // 1: the name is allowed, 0: it is not
  FIELDS(ResponseTutorialValidateName, Result, Status)
};

ENDPOINT("tutorial/step_name", RequestTutorialStepName, ResponseTutorialStepName, Undisturbed)
struct RequestTutorialStepName {
  std::string Name;
  FIELDS(RequestTutorialStepName, Name)
};
struct ResponseTutorialStepName {
  int Result = 0;
  std::optional<int> Status;  // 1: the name is allowed, 0: it is not
  FIELDS(ResponseTutorialStepName, Result, Status)
};

ENDPOINT("tutorial/step_end", RequestTutorialStepEnd, ResponseTutorialStepEnd, Undisturbed)
struct RequestTutorialStepEnd : EmptyRequest {};
struct ResponseTutorialStepEnd : EmptyResponse {};
}  // namespace Live::Api
