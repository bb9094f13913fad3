#include "game/live/key_hands.h"

#include <algorithm>
#include <cmath>

namespace Live::InGame {
void KeyHands::Open() {
  SetKeyFingers({{"D", {-outside, 0}}, {"F", {-outside, 0}}, {"J", {outside, 0}}, {"K", {outside, 0}}});
}
void KeyHands::Close() { SetKeyFingers({}); }

void KeyHands::Aim(std::vector<FingerMove>& fingers, NoteManager& notes) {
  for (FingerMove& finger : fingers) {
    if (std::abs(finger.position.x) < outside / 2) continue;
    const bool isNew = finger.phase == Touch::Began;
    const auto key = std::ranges::find(keys_, isNew ? TouchData::EmptyFingerID : finger.id, &Aimed::finger);
    if (key == keys_.end()) continue;
    if (isNew) {
      const bool isLeft = finger.position.x < 0;
      *key = {finger.id, nullptr, finger.position};
      for (NoteBase& note : notes.activeNoteList)
        if ((note.Entry().position.x < 0) == isLeft && !note.IsPressed() &&
            (!key->note || note.JustTime() < key->note->JustTime()))
          key->note = &note;
    }
    if (key->note) key->place = key->note->PositionAt(finger.time);
    if (finger.phase == Touch::Stationary) finger.phase = Touch::Moved;
    finger.position = key->place;
    if (finger.phase == Touch::Ended || finger.phase == Touch::Canceled) *key = {};
  }
}
}  // namespace Live::InGame
