// The session of the player: what the servers know of it, its clock and its stamina. Each part has a header of its own,
// which is enough for code that needs only that. The player's data is Player(), and all other records of the session
// are Session<T>(). The return to the title screen replaces the session by a new one.
#pragma once

#include "game/data/session/connection.h"
#include "game/data/session/saved_player.h"
#include "game/data/session/server_clock.h"
#include "game/data/session/session.h"
#include "game/data/session/stamina.h"

namespace Live {
class DataManager final : public VX::SingletonBehaviour<DataManager>,
                          public Connection,
                          public ServerClock,
                          public Stamina,
                          public SavedPlayer {
  friend SessionRecords;
  SessionRecords records_;

 public:
  DataManager();

  static inline bool HasAlreadyTryGamesServicesLogin = false;  // since the start of the program

  void Update() override { CheckHour(); }
  void OnApplicationQuit() override;

 protected:
  void OnInitialize() override { resourceHost = this; }
  void OnFinalize() override;
};
}  // namespace Live
extern template void VX::SingletonBehaviour<Live::DataManager>::Create();
