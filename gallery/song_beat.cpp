#include "gallery/song_beat.h"

#include "engine/engine.h"
#include "engine/frame.h"
#include "game/sound/sound_system.h"

namespace Gallery {
using Live::SoundSystem;
REGISTER(SongBeat)

void SongBeat::Awake() {
  if (!FromJson(text_->text, beats_, text_->name)) LogError("no beats in {0}", text_->name);
}
Task SongBeat::Play() {
  while (true) {
    next_ = 0;
    SoundSystem::Manager()->PlayDance(song_);
    co_await Until([] { return SoundSystem::Manager()->GetStatusBgm() == SoundSource::Ended; });
    co_await Seconds(1);
  }
}
void SongBeat::OnDestroy() {
  if (const auto sounds = SoundSystem::Manager()) sounds->StopBgm(0.3f);
}

// The index of the next beat only grows, so that no beat flashes twice or never when the clock is smoothed.
void SongBeat::Update() {
  const auto sounds = SoundSystem::Manager();
  if (!sounds->IsExistCurrentBgmSource()) return;  // the song is about to start again
  const double now = sounds->ElapsedTimeBgm();
  bool isBeat = false;
  for (; beats_.At(next_) < now + Now.delta && beats_.At(next_) <= beats_.last_beat + 0.001; ++next_) isBeat = true;
  const double since = next_ ? now - beats_.At(next_ - 1) : 1;
  flash_->color.a = isBeat ? 1 : 0.4f * Clamp01(1 - float(since) / 0.15f);
}
}  // namespace Gallery
