// The session of the player: what the servers, the live and the screens know of it, by the names that all use.
//
//   const Api::PlayerInfo& player = DataManager::Instance()->PlayerData.PlayerInfo;
//
// Each part has a header of its own, which is enough for code that needs only the clock or the stamina. The records are
// those of Session<T>(), so that this header stays small. The return to the title screen replaces the session by a new
// one.
#pragma once

#include <deque>

#include "game/data/session/connection.h"
#include "game/data/session/saved_player.h"
#include "game/data/session/server_clock.h"
#include "game/data/session/session.h"
#include "game/data/session/stamina.h"

namespace Live {
namespace Api {
struct HomeBanner;
struct HomePopupNews;
}  // namespace Api
namespace InGame {
struct InGameData;
}
struct ApiResponseContainer;
struct BasicInGamePrepareData;
struct EventPrepareData;
struct InGameDebugParameter;
struct InGameLiveParameter;
struct LoginBonusData;
struct MemberData;
struct OutGameData;
struct PlayerData;
struct StoryData;
struct TmpHoldSettingData;

class DataManager final : public VX::SingletonBehaviour<DataManager>,
                          public Connection,
                          public ServerClock,
                          public Stamina,
                          public SavedPlayer {
  friend SessionRecords;
  SessionRecords records_;

 public:
  DataManager();

  // From the server's answers.
  Live::PlayerData& PlayerData;
  Live::EventPrepareData& EventPrepareData;
  Live::LoginBonusData& LoginBonusData;
  Live::ApiResponseContainer& ApiResponseContainer;
  std::vector<Api::HomeBanner>& HomeBannerList;
  std::deque<Api::HomePopupNews>& HomePopupNewsList;  // those that were not shown yet
  std::vector<std::string> TickerNewsList;

  // A live: what the player prepares, what is played, and how it went. The outcome stays until the next live begins.
  BasicInGamePrepareData& InGamePrepareData;
  InGameLiveParameter& LiveParameter;
  InGame::InGameData& InGameData;
  Live::InGameDebugParameter& InGameDebugParameter;

  // From one screen for another.
  Live::OutGameData& OutGameData;
  Live::MemberData& MemberData;
  std::optional<Live::TmpHoldSettingData>& TmpHoldSettingData;
  Live::StoryData& StoryData;
  static inline bool HasAlreadyTryGamesServicesLogin = false;  // since the start of the program

  void OnApplicationQuit() override;

 protected:
  void OnInitialize() override { resourceHost = this; }
  void OnFinalize() override;
};
}  // namespace Live
extern template void VX::SingletonBehaviour<Live::DataManager>::Create();
