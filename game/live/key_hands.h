// Two hands on a keyboard: D and F are the left one, J and K the right one. A key touches what comes next on its side,
// and goes where that leads.
#pragma once

#include <array>

#include "game/live/notes/note_manager.h"

namespace Live::InGame {
class KeyHands {
 public:
  void Open();
  void Close();
  // Puts the keys among the fingers of this frame onto their notes.
  void Aim(std::vector<FingerMove>& fingers, NoteManager& notes);

  static constexpr float outside = 4000;  // where keys touch: to the left or right of everything

 private:
  struct Aimed {
    int finger = TouchData::EmptyFingerID;
    Ref<NoteBase> note;
    vec2 place{0};
  };
  std::array<Aimed, 4> keys_;
};
}  // namespace Live::InGame
