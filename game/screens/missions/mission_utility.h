// The game's own rules about missions. The server counts their progress.
#pragma once

#include <map>

#include "game/data/player/events/mission_data.h"
#include "game/data/session/choice.h"
#include "game/data/session/player_data.h"

namespace Live {
struct MasterMusic;
using MissionDataList = std::vector<std::shared_ptr<MissionData>>;

struct OpenMissions : Choice<MissionCategory> {};

namespace MissionUtility {
inline bool IsLimitMission(MissionCategory category) { return category != MissionCategory::Only; }
inline bool IsReuseMission(MissionCategory category) {  // it comes again
  return category == MissionCategory::Daily || category == MissionCategory::Weekly;
}
struct TimeRange {
  int64_t startTime, endTime;
  bool IsTimeInRange(int64_t now) const { return startTime <= now && now < endTime; }
};
TimeRange GetDisplayableTimeRange(const MissionData& mission);
inline bool IsDisplayable(const MissionData& mission, int64_t now) {
  return GetDisplayableTimeRange(mission).IsTimeInRange(now);
}
MissionDataList GetDisplayableList(const MissionDataList& missions);
MissionDataList GetReceivableRewardList(const MissionDataList& missions);  // their rewards wait for the player
const MissionData* FindMissionDataById(MissionCategory category, int missionId);
inline bool IsCleared(const MissionData& mission) { return mission.PlayerMission.State != int(MissionState::NotClear); }
bool IsProgressMission(const MissionData& mission);
inline bool IsNewMission(const MissionData& mission) {
  return mission.PlayerMission.NewFlag == 1 && !IsProgressMission(mission);
}
float ShareOf(const Api::PlayerMission& mission);  // how much of it is done, 0 to 1
// Open ones first, and among equals the new ones.
void Sort(MissionDataList& missions);

// With the name of the song that the server has drawn, if the mission is about one.
std::string GetMissionText(const MasterMission& mission, int drawnSong);
std::string GetMissionTitle(const MasterMission& mission, int drawnSong);
const MasterMusic* GetConditionMusicData(const MasterMission& mission, int drawnSong);  // null: any song, or none
std::string GetRemainingTimeText(int64_t seconds);
// For a log. Details are everything that the server and the tables say about them.
std::string ToLogMissionDataList(const MissionDataList& missions, bool hasDetails);
std::string ToLogCategorizeData(const std::map<MissionCategory, MissionDataList>& missions, bool hasDetails);
// The screen on which the player can do it; empty while the game lacks it.
std::string FindScene(const MasterMission& mission);
}  // namespace MissionUtility
}  // namespace Live
