// Notes in a loop. They play themselves, so that the settings can show the note speed, or the player tries to hit them,
// as in the tutorial.
//
//   const Ref<TutorialNoteManager> demo = TutorialNoteManager::Instance();
//   noteField->Follow(demo->game);
//   noteSounds->Follow(demo->game);
//   demo->StartAutoPlay(NotesType::Long, 60);
#pragma once

#include "engine/frame.h"
#include "game/framework/singleton.h"
#include "game/live/key_hands.h"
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

  // Shows these notes once, and then leaves them to the player until he has hit them all. After two failures in a row
  // they are shown again.
  void Practise(float speed, double wait, std::vector<ChartNote> notes);
  Event<bool> Tried;  // the player has had his turn; true: he has hit all notes
  bool IsPlayersTurn() const { return isPlayersTurn_; }
  double RoundTime() const { return game.notes.ElapsedTime() - round_; }  // seconds since the notes were made
  bool hasAutomaticPlayer = false;                                        // he hits them at once
  vec2 centre{0};  // of the notes on the screen, and their size, for touches
  float scale = 1;

  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  void BeginRound(double time);
  void EndRound(double time);
  std::vector<ChartNote> notes_;  // the notes of one round; empty: nothing is shown
  double interval_ = 0;           // seconds between the starts of two rounds; for practice between end and start
  double began_ = 0;              // start of the first round in game time
  double round_ = 0, next_ = 0;   // starts of this round and the next one in seconds after that
  int oldFrameRate_ = 30;

  bool isPractice_ = false, isPlayersTurn_ = false, hasFailed_ = false, hasKeys_ = false;
  int failures_ = 0;  // since the notes were shown
  std::vector<FingerMove> fingers_;
  KeyHands keys_;
};
}  // namespace Live::InGame
