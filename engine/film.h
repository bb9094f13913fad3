// Plays films: WebM files with VP9 pictures and Opus sound.
#pragma once

#include "engine/material.h"
#include "engine/sound.h"

namespace engine {
// An Image on the same object shows the film. Anything else can show its Picture.
//
//   film->file = path;
//   film->Play();
//
// The sound leads, and pictures that are too late are left out. A hidden film pauses, and so does one whose program is
// in the background.
class Film : public Component {
  FIELDS_OF(Film, Component, file, volume)

 public:
  std::string file;  // of the next Play
  float volume = 1;  // 0 to 1

  void Play(double from = 0);  // from this position, in seconds; also to go there while it plays
  void Stop();                 // the last picture stays
  // Ended: it was shown to its end. Error: it cannot be played, and the log has the reason.
  SoundSource::Status GetStatus() const { return status_; }
  bool IsOver() const { return status_ == SoundSource::Ended || status_ == SoundSource::Error; }
  double Position() const;  // in seconds, of what the player sees and hears
  double Length() const { return length_; }
  Ref<Texture> Picture() const { return picture_; }  // from the first Play on; clear at first

  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnApplicationPause(bool isPaused) override;

 private:
  enum Reason { IsHidden = 1, IsInBackground = 2 };
  void Hold(Reason reason, bool isHeld);
  void Draw();

  SoundSource::Status status_ = SoundSource::Stopped;
  std::shared_ptr<class FilmDecoder> decoder_;
  Ref<SoundSource> sound_;
  double from_ = 0, length_ = 0;
  int held_ = IsHidden;
  bool hasChanged_ = false;  // there is a newer picture
  Own<Texture> picture_;
};
}  // namespace engine
