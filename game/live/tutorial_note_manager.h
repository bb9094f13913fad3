// Notes that play themselves, again and again: the tutorial's pages show each kind, and the settings how fast they
// come.
#pragma once

#include "game/framework/singleton.h"
#include "game/live/notes/note_manager.h"

namespace Live::InGame {
class TutorialNoteManager : public VX::SingletonBehaviour<TutorialNoteManager> {
 public:
  NoteManager notes;  // to be shown; its time begins anew with each round

  void StartAutoPlay(NotesType type, int savedNoteSpeed);
  void StartChainPlay();  // three taps in a row
  void StartSpeedSample(float speed);
  void StopAutoPlay();

  void Update() override;

 private:
  void Show(float speed, double wait, double round, std::vector<ChartNote> notes);
  Chart chart_;
  double round_ = 0;  // seconds; 0: nothing is shown
  double began_ = 0;  // game time at which the present round did
};
}  // namespace Live::InGame
