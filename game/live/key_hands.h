// Plays notes with the keyboard. D and F are the left hand, J and K the right one. A key touches the next note on its
// side and follows that note's path.
#pragma once

#include <array>

#include "game/live/notes/note_manager.h"

namespace Live::InGame {
class KeyHands {
 public:
  void Open();
  void Close();
  // Moves the touches that come from keys onto their notes. `time` is the song's time of this frame.
  void Aim(std::vector<FingerMove>& fingers, NoteManager& notes, double time);

  void LetGo() { keys_ = {}; }  // forgets which keys are down

  static constexpr float outside = 4000;  // keys touch this far to the left or right of the screen, where no finger can

 private:
  struct Key {
    int finger = TouchData::EmptyFingerID;
    Ref<NoteBase> note;
    vec2 place{0};
    bool isNew = false;  // the note has not got this touch yet

    void Lead(double time);
  };
  std::array<Key, 4> keys_;  // the keys that are down
};
}  // namespace Live::InGame
