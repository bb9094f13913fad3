#include "engine/film/film_sound.h"

#include <algorithm>
#include <cmath>

#include "engine/film/ffmpeg.h"

namespace engine {
void FilmSound::Next() {
  const bool follows = part_;  // times in the file are rounded, so only the first one counts
  part_ = track_.Next();
  if (!part_) return;
  begin_ = follows ? end_ : std::llround(track_.Time() * soundRate);
  end_ = begin_ + part_->nb_samples;
}

void FilmSound::Read(int64_t from, int64_t samples, int16_t* into) {
  constexpr double ahead = 0.08;  // a decoder that begins in the middle is right after this time
  if (from != next_) {
    track_.Seek(std::max(double(from) / soundRate - ahead, 0.0));
    part_ = nullptr;
  }
  next_ = from + samples;
  while (from < next_) {
    if (!part_ || from >= end_) Next();
    if (!part_ || from < begin_) {
      const int64_t end = part_ ? std::min(begin_, next_) : next_;
      into = std::fill_n(into, 2 * (end - from), int16_t(0));
      from = end;
      continue;
    }
    const auto* const* channels = reinterpret_cast<const float* const*>(part_->extended_data);
    const int right = part_->ch_layout.nb_channels > 1;
    for (const int64_t end = std::min(end_, next_); from < end; ++from)
      for (const int side : {0, right})
        *into++ = int16_t(std::lrint(std::clamp(channels[side][from - begin_], -1.0f, 1.0f) * 32767));
  }
}
}  // namespace engine
