// Plays the song, and tells everybody on the stage which moment of it to show.
#pragma once

#include "engine/canvas.h"
#include "engine/sound.h"
#include "engine/world.h"

namespace Gallery {
using namespace engine;

class Concert : public Component {
  FIELDS_OF(Concert, Component, song_, camera_, cover_)

 public:
  static constexpr int frameOrder = -100;
  // Seconds in the song for this frame. All motion is taken from here, so that whatever happens to time, nothing ever
  // runs apart from the music.
  static double Moment() { return moment; }
  static bool HasJumped() { return hasJumped; }  // it does not follow from the frame before: what swings starts anew

  void Awake() override;
  void Start() override { StartTask(Play()); }
  void Update() override;
  void OnDestroy() override;

 private:
  Task Play();
  static double moment;
  static bool hasJumped;
  Ref<SoundSource> song_;
  Ref<Camera> camera_;
  Ref<Image> cover_;
  float from_ = 0;
};
}  // namespace Gallery
