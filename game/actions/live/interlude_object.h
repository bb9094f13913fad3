// A call of the audience that waits for its time in the song.
#pragma once

#include "game/live/notes/note_manager.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
struct InterludeObject {
  std::string soundName = FixedSoundConst::CALL_SECRET_01;
  float baseTime = 0;  // seconds in the song
  bool isLastSound = false;

  // Plays the sound once its notes would have arrived; none before.
  Ref<SoundSourceCue> CheckSound(const NoteManager& notes) const {
    if (notes.ElapsedTime() - double(baseTime) <= NoteConst::ScoreLoadOffsetSec) return nullptr;
    return SoundSystem::Manager()->PlaySe(soundName);
  }
};
}  // namespace Live::InGame
