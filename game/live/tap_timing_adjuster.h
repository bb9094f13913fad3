// Measures how early or late a player taps, over a steady beat:
//
//   const Ref<TapTimingAdjuster> adjuster = TapTimingAdjuster::Instance();
//   adjuster->StartAdjuster(TapTimingAdjuster::AdjustType::Sound);
//   co_await Until([=] { return adjuster->IsOver(); });
//   if (adjuster->HasResult()) iconTiming = adjuster->GetDiffAverageFrame();
//   TapTimingAdjuster::RemoveInstance();
#pragma once

#include "game/framework/singleton.h"
#include "game/live/key_hands.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class TapTimingAdjuster : public VX::SingletonBehaviour<TapTimingAdjuster> {
 public:
  // Display: the player taps to rings that close, in silence. Sound: the player taps to a beat.
  enum class AdjustType { Display, Sound };

  MusicGameManager game;  // the notes to show; for Sound they have no rings
  AdjustType adjustType = AdjustType::Display;

  void StartAdjuster(AdjustType type, bool isAuto = false);  // once; isAuto: the notes play themselves
  bool IsOver() const;

  bool HasResult() const;           // false: so few taps may be chance
  double GetDiffAverage() const;    // mean lateness in seconds; taps far from the others do not count
  int GetDiffAverageFrame() const;  // frames to add to each touch, so that the mean tap is on time

  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  void Play(std::shared_ptr<const Complex> complex, bool isAuto);
  std::vector<double> diffs_;
  std::vector<FingerMove> fingers_;
  KeyHands keys_;
  bool isStarted_ = false, isLoaded_ = false;
  int oldFrameRate_ = 30;
};
}  // namespace Live::InGame
