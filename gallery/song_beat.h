// Flashes on the beats of a song, to measure the delay of a screen or a speaker.
#pragma once

#include "engine/assets.h"
#include "engine/image.h"
#include "game/frame_order.h"

namespace Gallery {
using namespace engine;

// The beats of a song, from the JSON file beside it.
struct Beats {
  double bpm = 120, first_beat = 0, last_beat = 0;
  int beats_per_bar = 4;
  double At(int beat) const { return first_beat + beat * 60 / bpm; }
  double PlaceOf(double moment) const { return (moment - first_beat) * bpm / 60; }  // in beats
  FIELDS(Beats, bpm, first_beat, last_beat, beats_per_bar)
};

// A frame stays on the screen until the next one. So a beat flashes in the frame whose time span contains it.
class SongBeat : public Component {
  FIELDS_OF(SongBeat, Component, song_, text_, flash_)

 public:
  static constexpr int frameOrder = FrameOrder::songBeat;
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
