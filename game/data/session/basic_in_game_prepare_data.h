// What the player chooses before a live begins: the song, the unit, and how it is played. Both the session and the live
// hold this record; its methods stand with the player's data, in game/data/player.
//
//   BasicInGamePrepareData& prepare = DataManager::Instance()->InGamePrepareData;
//   prepare.SetMusicDataByMasterLivePlay(live);  // the song first: it decides who supports the unit
//   prepare.SetUnitData(unitNo);
#pragma once

#include <optional>

#include "game/api/records/data/cards.h"
#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/tables/songs.h"

namespace Live {
struct MusicPlayerData;

enum class InGameType { None = -1, Live, MV, TestLive, TutorialLive };
enum class LivePlayOptionMode { Normal = 1, Rehearsal };

struct BasicInGamePrepareData {
  struct CharacterUnitData {  // who stands on one of the five places
    int characterId = 0, resourcesCharacterId = 0, costumeId = 0;
  };

  Live::InGameType InGameType = InGameType::Live;
  LivePlayOptionMode SelectedLivePlayOption = LivePlayOptionMode::Normal;
  CostRateType CostRate = CostRateType::Equal;
  int LivePlayId = 1, MusicId = 1, StageId = 1;
  int EventId = 0;                                      // for which the live counts; 0: for none
  Live::EventState EventState = Live::EventState::End;  // when that was looked up
  DifficultyType Difficulty = DifficultyType::Easy;
  int MusicDifficulty = 0;  // as it is shown
  AttributeType MusicAttribute = AttributeType::NONE;
  MusicCategory StageType = MusicCategory::Normal;
  std::string DanceResource;  // digits: motions, cameras, stage events, faces
  std::string MusicResource;  // the cue is "dance_" and this
  std::string ScoreResource;  // the chart
  int StageResource = 0;
  int MusicPlayTime = 0;  // milliseconds; 0: to the end of the music

  std::optional<Api::PlayerGuestSummary> GuestData;
  Api::PlayerUnit UnitData;
  std::vector<int> subCardNoList;                    // the strongest first
  std::vector<CharacterUnitData> characterUnitData;  // place by place, as the unit's main cards

  void SetMusicDataByMasterLivePlay(const MasterLivePlay& live,
                                    LivePlayOptionMode livePlayOption = LivePlayOptionMode::Normal,
                                    CostRateType costRate = CostRateType::Equal);
  void SetMusicDataByMusicPlayerData(const MusicPlayerData& music, LivePlayOptionMode livePlayOption,
                                     CostRateType costRate);
  // Five different idols stand on the stage: those of its cards, and others that the player has for who is missing or
  // there twice. A number that he does not have changes nothing.
  void SetUnitData(int unitNo);
  void SetSubCardNoList();  // anew, for another song

  void UpdateLatestEventData();
  bool IsMatchCurrentEvent() const;  // the event is still the same
  bool IsEndedEventState() const;    // it has ended since
};
}  // namespace Live
