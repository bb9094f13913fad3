// Decodes the sound of a film for the mixer.
#pragma once

#include "engine/film/film_track.h"
#include "engine/sound/cue_sheet.h"

namespace engine {
class FilmSound : public SampleReader {
 public:
  explicit FilmSound(const std::string& path) : track_(path, FilmTrack::Sound) {}
  void Read(int64_t from, int64_t samples, int16_t* into) override;

 private:
  void Next();
  FilmTrack track_;
  const AVFrame* part_ = nullptr;
  int64_t begin_ = 0, end_ = 0;  // of this part, in samples
  int64_t next_ = 0;             // where the last Read has ended
};
}  // namespace engine
