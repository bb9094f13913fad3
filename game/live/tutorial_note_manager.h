// Notes that play themselves in a loop. The tutorial uses them to show each kind, and the settings to show the note
// speed.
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
  MusicGameManager game;  // the notes to show

  void StartAutoPlay(NotesType type, int savedNoteSpeed);
  void StartChainPlay();  // taps one after another
  void StartSpeedSample(float speed);
  static std::vector<ChartNote> ChainOf(std::vector<vec2> places);  // taps there, in quick succession
  // Plays these notes again and again. `wait`: seconds until the first round, `round`: from one to the next.
  void Show(float speed, double wait, double round, std::vector<ChartNote> notes);
  void StopAutoPlay();

  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override { Object()->GetScene()->SetFrameRate(oldFrameRate_); }

 private:
  std::vector<ChartNote> notes_;  // the notes of one round; empty: nothing is shown
  double round_ = 0;              // seconds between the starts of two rounds
  double began_ = 0, next_ = 0;   // start of the first round in game time, and of the next one in seconds after that
  int oldFrameRate_ = 30;
};
}  // namespace Live::InGame
