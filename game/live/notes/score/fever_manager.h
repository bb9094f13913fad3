// The fever gauge, and the fever time that a full gauge starts.
#pragma once

#include "engine/event.h"
#include "game/data/config/game_enums.h"
#include "game/data/session/in_game_data.h"
#include "game/live/notes/score/score_information.h"

namespace Live::InGame {
class FeverManager : public Thing {
 public:
  explicit FeverManager(InGameData& data) : data_(data) {}
  void SetupFeverData(const ScoreInformation& information, DifficultyType difficulty);
  void Update(double time);                           // starts and ends fever time; a music video needs no gauge for it
  bool CheckGotoFeverTime(bool isForceGoto = false);  // false: the gauge is not full
  void EndFeverTime();

  void AddFeverGauge(TimingResultType result, bool isStar);
  bool IsFeverGaugeMax() const { return data_.MaxFeverGauge > 0 && data_.FeverGauge >= float(data_.MaxFeverGauge); }
  bool IsFeverTime() const { return data_.IsFeverMode; }
  float FeverBonus() const { return bonus_; }  // extra points for each note in fever time
  // Seconds until fever time, in its last 5 s and with a full gauge; otherwise 0.
  double CountDown(double time) const;

  Event<bool> FeverChanged;

 private:
  InGameData& data_;
  float bonus_ = 0;
  double start_ = 0, end_ = 0;
  bool isInPart_ = false, isVideo_ = false;  // isInPart_: the song is in its fever section
};
}  // namespace Live::InGame
