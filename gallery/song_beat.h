// Flashes on the beats of a song, for whoever wants to see how late a screen or a speaker is.
#pragma once

#include "engine/assets.h"
#include "engine/canvas.h"

namespace Gallery {
using namespace engine;

// What the text beside a song says about its beats.
struct Beats {
  double bpm = 120, first_beat = 0, last_beat = 0;
  int beats_per_bar = 4;
  double At(int beat) const { return first_beat + beat * 60 / bpm; }
  double PlaceOf(double moment) const { return (moment - first_beat) * bpm / 60; }  // counted in beats
  FIELDS(Beats, bpm, first_beat, last_beat, beats_per_bar)
};

// A picture stands on the screen until the next one. So the flash belongs to the frame in whose time the beat falls:
// from its own moment to that of the next frame.
class SongBeat : public Component {
  FIELDS_OF(SongBeat, Component, song_, text_, flash_)

 public:
  static constexpr int frameOrder = -10;
  const Beats& GetBeats() const { return beats_; }
  void Awake() override;
  void Start() override { StartTask(Play()); }
  void Update() override;
  void OnDestroy() override;

 private:
  Task Play();
  std::string song_;
  Ref<TextFile> text_;
  Ref<Image> flash_;
  Beats beats_;
  int next_ = 0;
};
}  // namespace Gallery
