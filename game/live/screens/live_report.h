// Prints the outcome of a live to the terminal, and names the live in the report of a crash.
#pragma once

#include "game/live/in_game_core.h"

namespace Live::InGame {
class LiveReport : public Component {
  FIELDS_OF(LiveReport, Component)

 public:
  void Follow(Ref<InGameCore> core);
  void Begin();        // once for each play
  void Print() const;  // without a window the outcome of the program says all this
  void OnApplicationQuit() override;

 private:
  struct NoteOutcome {
    double time = 0;
    std::string judgement;
    double offset = 0;  // seconds; below 0: early
    FIELDS(NoteOutcome, time, judgement, offset)
  };
  Ref<InGameCore> core_;
  std::vector<NoteOutcome> outcomes_;
};
}  // namespace Live::InGame
