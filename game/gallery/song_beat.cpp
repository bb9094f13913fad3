#include "game/gallery/song_beat.h"

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/frame.h"

namespace Gallery {
REGISTER(SongBeat)

void SongBeat::Awake() {
  CueSheets::Add("music", Files::BuiltIn("sound/music.cue"), Files::BuiltIn("sound/music.bank"));
  if (!FromJson(text_->text, beats_, text_->name)) LogError("no beats in {0}", text_->name);
}
Task SongBeat::Play() {
  song_->LeadMusic();
  while (true) {
    next_ = 0;
    song_->Play();
    co_await Until([this] { return song_->GetStatus() == SoundSource::Ended; });
    co_await Seconds(1);
  }
}

// Beats are counted on, so that none flashes twice or never when the clock is smoothed.
void SongBeat::Update() {
  bool isBeat = false;
  for (; beats_.At(next_) < Now.music + Now.delta && beats_.At(next_) <= beats_.last_beat + 0.001; ++next_)
    isBeat = true;
  const double since = next_ ? Now.music - beats_.At(next_ - 1) : 1;
  flash_->color.a = isBeat ? 1 : 0.4f * Clamp01(1 - float(since) / 0.15f);
}
}  // namespace Gallery
