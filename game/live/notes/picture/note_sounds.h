// The notes of a live as they sound: hits in the frame in which they are judged, holds and traces as long as a finger
// is on them, and the audience in its part of the song. Nothing goes on sounding while the song rests.
#pragma once

#include <array>

#include "game/live/notes/music_game_manager.h"
#include "game/sound/sound_source_cue.h"

namespace Live::InGame {
class NoteSounds : public Component {
  FIELDS_OF(NoteSounds, Component)

 public:
  void Follow(MusicGameManager& game);  // lets it be heard from now on

  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  struct Held {
    Ref<NoteBase> note;
    Ref<SoundSourceCue> sound;
  };
  static void End(const Ref<SoundSourceCue>& sound);
  void OnJudged(const Judgement& judgement);
  void OnActionEnded(const NoteBase& note);
  void Hold(NoteBase& note);
  void Call(double before);
  void Rest();

  Ref<MusicGameManager> game_;
  std::array<Held, 4> held_;
  Ref<SoundSourceCue> call_;  // the audience
  double callEnd_ = 0;
  double pair_ = -1;  // when the last note was to be hit that belongs to another one
  double time_ = 0;
  int stillFrames_ = 0;
  bool isResting_ = false;
};
}  // namespace Live::InGame
