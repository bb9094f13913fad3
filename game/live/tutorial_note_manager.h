// Notes that play themselves, again and again: the tutorial's pages show each kind, and the settings how fast they
// come.
//
//   const Ref<TutorialNoteManager> demo = TutorialNoteManager::Instance();
//   noteField->Follow(demo->game);
//   noteSounds->Follow(demo->game);
//   demo->StartAutoPlay(NotesType::Long, 60);
#pragma once

#include "engine/frame.h"
#include "game/framework/singleton.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class TutorialNoteManager : public VX::SingletonBehaviour<TutorialNoteManager> {
 public:
  MusicGameManager game;  // to be shown and heard

  void StartAutoPlay(NotesType type, int savedNoteSpeed);
  void StartChainPlay();  // three taps in a row
  void StartSpeedSample(float speed);
  void StopAutoPlay();

  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override { SetFrameRate(oldFrameRate_); }

 private:
  void Show(float speed, double wait, double round, std::vector<ChartNote> notes);
  std::vector<ChartNote> notes_;  // of a round; none: nothing is shown
  double round_ = 0;              // seconds from one to the next
  double began_ = 0, next_ = 0;   // game time of the first one, and how long after it the next one begins
  int oldFrameRate_ = 30;
};
}  // namespace Live::InGame
