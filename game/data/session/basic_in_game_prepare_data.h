// The player's choices for the next live: the song, the unit and the mode. The present live has a copy of its own.
// The methods are implemented in game/data/player.
//
//   BasicInGamePrepareData& prepare = Session<BasicInGamePrepareData>();
//   prepare.SetMusicDataByMasterLivePlay(live);  // set the song first, because it decides on the supporting cards
//   prepare.SetUnitData(unitNo);
#pragma once

#include <memory>
#include <optional>

#include "game/api/records/data/cards.h"
#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"
#include "game/data/config/game_enums.h"
#include "game/data/session/in_game_data.h"
#include "game/data/session/session.h"

namespace Live {
struct MasterLivePlay;
struct MusicPlayerData;

enum class LivePlayOptionMode { Normal = 1, Rehearsal };
NAMES(LivePlayOptionMode, Normal, Rehearsal)

struct BasicInGamePrepareData {
  struct CharacterUnitData {  // the idol on one of the five places
    int characterId = 0, resourcesCharacterId = 0, costumeId = 0;
  };

  Live::InGameType InGameType = InGameType::Live;
  LivePlayOptionMode SelectedLivePlayOption = LivePlayOptionMode::Normal;
  CostRateType CostRate = CostRateType::Equal;
  std::shared_ptr<MusicPlayerData> SelectedMusicData;  // the chosen song at its difficulty; none: no choice yet
  int LivePlayId = 20110001, MusicId = 0, StageId = 0;
  int EventId = 0;                                      // the event that the live belongs to; 0: none
  Live::EventState EventState = Live::EventState::End;  // the state at the time of the last check
  DifficultyType Difficulty = DifficultyType::Easy;
  int MusicDifficulty = 0;  // the displayed level
  AttributeType MusicAttribute = AttributeType::NONE;
  MusicCategory StageType = MusicCategory::Normal;
  std::string DanceResource;  // the number of the dance, for motions, cameras, stage events and faces
  std::string MusicResource;  // the name of the cue without "dance_"
  std::string ScoreResource;  // the chart
  int StageResource = 0;
  int MusicPlayTime = 0;  // milliseconds; 0: to the end of the music

  std::optional<Api::PlayerGuestSummary> GuestData;
  Api::PlayerUnit UnitData;
  std::vector<int> subCardNoList;                    // strongest first
  std::vector<CharacterUnitData> characterUnitData;  // sorted by place, like the main cards of the unit
  int LeaderId() const { return characterUnitData.empty() ? 0 : characterUnitData.front().characterId; }

  void ResetData();  // forgets the song and the unit; the usual five models stand on the stage then
  // This record as a T, or null if it is none.
  template <class T> T* GetCastData() {
    if constexpr (std::is_base_of_v<T, BasicInGamePrepareData>) return this;
    else return nullptr;
  }
  template <class T> static constexpr bool IsCastData() { return std::is_base_of_v<T, BasicInGamePrepareData>; }

  void SetMusicDataByMasterLivePlay(const MasterLivePlay& live,
                                    LivePlayOptionMode livePlayOption = LivePlayOptionMode::Normal,
                                    CostRateType costRate = CostRateType::Equal);
  void SetMusicDataByMusicPlayerData(const MusicPlayerData& music, LivePlayOptionMode livePlayOption,
                                     CostRateType costRate);
  // Chooses five different idols for the stage: those of the unit's cards, and others that the player owns in place of
  // missing or repeated ones. An unknown number is ignored.
  void SetUnitData(int unitNo);
  void SetSubCardNoList();  // chooses the supporting cards again, after a change of the song

  void UpdateLatestEventData();
  bool IsMatchCurrentEvent() const;  // true if the event has not changed since the last check
  bool IsEndedEventState() const;    // true if the event has ended since the last check
};
}  // namespace Live
