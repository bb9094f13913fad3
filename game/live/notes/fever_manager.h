// The fever gauge, and the part of a song in which a full one pays.
#pragma once

#include "engine/event.h"
#include "game/data/config/game_enums.h"
#include "game/data/session/in_game_data.h"
#include "game/live/notes/score_information.h"

namespace Live::InGame {
class FeverManager : public Thing {
 public:
  explicit FeverManager(InGameData& data) : data_(data) {}
  void SetupFeverData(const ScoreInformation& information, DifficultyType difficulty);
  void Update(double time);  // begins and ends fever time, which a music video has without a gauge
  void EndFeverTime();

  void AddFeverGauge(TimingResultType result, bool isStar);
  bool IsFeverGaugeMax() const { return data_.MaxFeverGauge > 0 && data_.FeverGauge >= float(data_.MaxFeverGauge); }
  bool IsFeverTime() const { return data_.IsFeverMode; }
  float FeverBonus() const { return bonus_; }  // points for each note in fever time
  // Seconds until then, from 5 on, while the gauge is full; else 0.
  double CountDown(double time) const;

  Event<bool> FeverChanged;

 private:
  InGameData& data_;
  float bonus_ = 0;
  double start_ = 0, end_ = 0;
  bool isInPart_ = false, isVideo_ = false;  // in its part of the song
};
}  // namespace Live::InGame
