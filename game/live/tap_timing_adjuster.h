// Measures how early or late a player taps, over a steady beat:
//
//   const Ref<TapTimingAdjuster> adjuster = TapTimingAdjuster::Instance();
//   adjuster->StartAdjuster(TapTimingAdjuster::AdjustType::Sound);
//   co_await Until([=] { return adjuster->IsOver(); });
//   iconTiming = adjuster->GetDiffAverageFrame();
//   TapTimingAdjuster::RemoveInstance();
#pragma once

#include "game/framework/singleton.h"
#include "game/live/key_hands.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class TapTimingAdjuster : public VX::SingletonBehaviour<TapTimingAdjuster> {
 public:
  // Display: the player taps on the rings that close, in silence. Sound: on the beat that is heard.
  enum class AdjustType { Display, Sound };

  MusicGameManager game;  // to be shown, for Sound without rings
  AdjustType adjustType = AdjustType::Display;

  void StartAdjuster(AdjustType type, bool isAuto = false);  // once; isAuto: it shows how
  bool IsOver() const;

  double GetDiffAverage() const;    // seconds late, without the taps that lie far from the others
  int GetDiffAverageFrame() const;  // what makes up for it: frames to be added to each touch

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
  int oldFrameRate_ = 60;
};
}  // namespace Live::InGame
