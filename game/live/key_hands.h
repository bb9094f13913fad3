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
  // Puts the keys among the fingers of this frame, which stands at this time of the song, onto their notes.
  void Aim(std::vector<FingerMove>& fingers, NoteManager& notes, double time);

  void LetGo() { keys_ = {}; }  // nobody tells what they do from now on

  static constexpr float outside = 4000;  // where keys touch: to the left or right of everything

 private:
  struct Key {
    int finger = TouchData::EmptyFingerID;
    Ref<NoteBase> note;
    vec2 place{0};
    bool isNew = false;  // its note has not felt it yet

    void Lead(double time);
  };
  std::array<Key, 4> keys_;  // those that are down
};
}  // namespace Live::InGame
