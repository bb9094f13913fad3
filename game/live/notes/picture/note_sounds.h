// Plays the sounds of notes: hits in the frame of their judgement, holds and traces while a finger is on them, and the
// calls of the audience. All loops stop while the song is paused.
#pragma once

#include <array>

#include "game/live/notes/music_game_manager.h"
#include "game/sound/sound_source_cue.h"

namespace Live::InGame {
class NoteSounds : public Component {
  FIELDS_OF(NoteSounds, Component)

 public:
  void Follow(MusicGameManager& game);  // plays the sounds of this game

  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  struct Held {
    Ref<NoteBase> note;
    Ref<SoundSourceCue> sound;
  };
  struct Call {  // of the audience
    Ref<SoundSourceCue> sound;
    double end = 0;  // 0: it ends by itself
  };
  static void End(const Ref<SoundSourceCue>& sound);
  void OnJudged(const Judgement& judgement);
  void OnActionEnded(const NoteBase& note);
  void Hold(NoteBase& note);
  void CallOut(double before);
  void Rest();

  Ref<MusicGameManager> game_;
  std::array<Held, 4> held_;
  std::vector<Call> calls_;
  double time_ = 0;
  int stillFrames_ = 0;
  bool isResting_ = false;
};
}  // namespace Live::InGame
