#include "game/screens/missions/mission_utility.h"

#include <algorithm>

#include "game/app/flow/game_manager.h"
#include "game/data/master/queries/songs.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/server_clock.h"
#include "game/framework/utility/string_utility.h"

namespace Live::MissionUtility {
TimeRange GetDisplayableTimeRange(const MissionData& mission) {
  const MasterMission& master = mission.MasterMission();
  int64_t end = master.EndTime;
  if (IsLimitMission(MissionCategory(mission.PlayerMission.MissionCategory)))
    end = std::min(end, mission.PlayerMission.ExpireTime);
  return {master.StartTime, end};
}
static MissionDataList Those(const MissionDataList& missions, auto isMeant) {
  MissionDataList found;
  std::ranges::copy_if(missions, std::back_inserter(found), [=](const auto& mission) { return isMeant(*mission); });
  return found;
}
MissionDataList GetDisplayableList(const MissionDataList& missions) {
  return Those(missions, [now = ServerClock::CurrentTimeNum()](auto& mission) { return IsDisplayable(mission, now); });
}
MissionDataList GetReceivableRewardList(const MissionDataList& missions) {
  return Those(missions,
               [](auto& mission) { return MissionState(mission.PlayerMission.State) == MissionState::Clear; });
}
const MissionData* FindMissionDataById(MissionCategory category, int missionId) {
  for (const auto& mission : Player().MissionDataList)
    if (mission->PlayerMission.MissionId == missionId && mission->PlayerMission.MissionCategory == int(category))
      return mission.get();
  Assert(false, "[FindMissionDataById] not found data <MissionCategory : {0}> <MissionId : {1}>", category, missionId);
  return nullptr;
}

bool IsProgressMission(const MissionData& mission) {
  const auto condition = MissionClearConditions(mission.MasterMission().ClearCondition);
  return condition == MissionClearConditions::ProgressDaily || condition == MissionClearConditions::ProgressWeekly;
}
float ShareOf(const Api::PlayerMission& mission) {
  if (mission.MaxProgressValue < 1) return 0;
  return Clamp(float(mission.ProgressValue) / float(mission.MaxProgressValue), 0.0f, 1.0f);
}
void Sort(MissionDataList& missions) {
  std::ranges::stable_sort(missions, {}, [](const std::shared_ptr<MissionData>& mission) {
    return std::pair(IsCleared(*mission), !IsNewMission(*mission));
  });
}

const MasterMusic* GetConditionMusicData(const MasterMission& mission, int drawnSong) {
  using enum MissionClearConditions;
  int id = 0;
  switch (MissionClearConditions(mission.ClearCondition)) {
    case TargetMusicCount:
    case TargetMusicScore: id = mission.ArgumentId1; break;
    case RandomMusic: id = drawnSong; break;
    case TargetUnitWithTargetMusic: id = mission.ArgumentId2; break;
    default: break;
  }
  return id > 0 ? MasterDataDatabase::FetchOne<&MasterMusic::MusicId>(id) : nullptr;
}
static std::string WithDrawnSong(std::string text, const MasterMission& mission, int drawnSong) {
  if (MissionClearConditions(mission.ClearCondition) != MissionClearConditions::RandomMusic) return text;
  const MasterMusic* const song = GetConditionMusicData(mission, drawnSong);
  return HXBase::Utility::StringUtility::Replace(std::move(text), "[randomvalue]", song ? song->Name() : "[no data]");
}
std::string GetMissionText(const MasterMission& mission, int drawnSong) {
  return WithDrawnSong(mission.MissionText(), mission, drawnSong);
}
std::string GetMissionTitle(const MasterMission& mission, int drawnSong) {
  return WithDrawnSong(mission.MissionTitle(), mission, drawnSong);
}

std::string GetRemainingTimeText(int64_t seconds) {
  if (seconds < 1) return TextOf("WRD80002057");
  for (const auto& [unit, text] : {std::pair(86400, "WRD80002058"), {3600, "WRD80002059"}, {60, "WRD80002060"}})
    if (seconds >= unit) return Format(TextOf(text), seconds / unit);
  return Format(TextOf("WRD80002061"), seconds);
}

std::string ToLogMissionDataList(const MissionDataList& missions, bool hasDetails) {
  std::string text = "[MissionDataList]\n\n";
  for (const auto& mission : missions) {
    if (!hasDetails) text += Format("MissionId:{0}\n", mission->PlayerMission.MissionId);
    else
      text +=
          ToJson(mission->PlayerMission) + "\n" + ToJson(mission->MasterMission()) + "\n" + std::string(51, '-') + "\n";
  }
  return text;
}
std::string ToLogCategorizeData(const std::map<MissionCategory, MissionDataList>& missions, bool hasDetails) {
  std::string text = "【ToLogCategorizeData】\n";
  constexpr const char* names[] = {"", "Only", "Daily", "Weekly", "Event"};
  for (const auto& [category, list] : missions)
    text += Format("▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼ {0} ▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼▼\n{1}\n\n", names[size_t(category)],
                   ToLogMissionDataList(list, hasDetails));
  return text;
}

std::string FindScene(const MasterMission& mission) {
  using enum MissionClearConditions;
  const char* scene = "MusicSelectScene";
  switch (MissionClearConditions(mission.ClearCondition)) {
    case Strengthen:
    case Evolve:
    case LimitBreak:
    case CardLevel: scene = "CardListScene"; break;
    case ChangeUnit: scene = "TeamScene"; break;
    case CostumeChange:
    case FriendshipLevel:
    case TakePhoto: scene = "MembersScene"; break;
    case FriendCount: scene = "FriendsScene"; break;
    case CollectWords: scene = "StoryScene"; break;
    case ReadMainStory: scene = "MainStoryScene"; break;
    case ReadCharacterStory: scene = "CharacterStoryScene"; break;
    case ReadEventStory: scene = "EventStoryScene"; break;
    case EventMusic:
    case EventPoint: scene = "EventMarathonTopScene"; break;
    default: break;
  }
  return GameManager::Instance()->IsThere(scene) ? scene : "";
}
}  // namespace Live::MissionUtility
