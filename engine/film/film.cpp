#include "engine/film.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/film/ffmpeg.h"
#include "engine/film/film_decoder.h"
#include "engine/film/film_sound.h"
#include "engine/job.h"
#include "engine/log.h"
#include "engine/sound/mixer.h"

namespace engine {
REGISTER(Film)

static std::shared_ptr<Sound> SoundOf(const std::string& path, const FilmDecoder& film) {
  const Cue cue{.name = path, .length = std::llround(film.length * soundRate)};
  return std::make_shared<Sound>(cue, [path, hasSound = film.hasSound]() -> std::unique_ptr<SampleReader> {
    if (!hasSound) return nullptr;
    return std::make_unique<FilmSound>(path);
  });
}

void Film::Play(double from) {
  Stop();
  try {
    decoder_ = std::make_shared<FilmDecoder>(file, from);
  } catch (...) {
    LogException("a film");
    status_ = SoundSource::Error;
    return;
  }
  status_ = SoundSource::Preparing;
  from_ = from;
  length_ = decoder_->length;
  const int width = decoder_->width, height = decoder_->height;
  if (!picture_ || picture_->Width() != width || picture_->Height() != height)
    picture_ = Texture::Make(width, height, Pixels::Rgba8, {});
  if (const auto image = Object()->Get<Image>()) {
    image->texture = picture_;
    image->SetEnabled(true);
  }
  if (!sound_) sound_ = Object()->Add<SoundSource>();
  sound_->volume = volume;
  Mixer::Get().Play(*sound_, SoundOf(file, *decoder_), float(from));
  sound_->SetPaused(held_);
}
void Film::Stop() {
  if (sound_) sound_->Stop();
  decoder_ = nullptr;
  hasChanged_ = false;
  status_ = SoundSource::Stopped;
}

void Film::Hold(Reason reason, bool isHeld) {
  held_ = isHeld ? held_ | reason : held_ & ~reason;
  if (sound_) sound_->SetPaused(held_);
}
void Film::Awake() { RunInBackground(nullptr, LoadFfmpeg, nullptr); }  // it takes longer than a frame
void Film::OnEnable() {
  Hold(IsHidden, false);
  if (const auto image = Object()->Get<Image>()) image->SetEnabled(bool(picture_));  // it would be white
  Camera::AnyCulling.Add(this, &Film::Draw);
}
void Film::OnDisable() { Hold(IsHidden, true); }
void Film::OnApplicationPause(bool isPaused) { Hold(IsInBackground, isPaused); }

double Film::Position() const { return sound_ ? std::max(from_, sound_->Position()) : 0; }

void Film::Update() {
  if (status_ != SoundSource::Preparing && status_ != SoundSource::Playing) return;
  if (!held_) Device::KeepScreenOn();
  sound_->volume = volume;
  const double now = Position();
  hasChanged_ |= decoder_->Take(now, !Mixer::wantsCard);  // in virtual time, each moment always looks the same
  status_ = sound_->GetStatus();
  if ((status_ == SoundSource::Preparing || status_ == SoundSource::Playing) && !decoder_->AreOver(now)) return;
  sound_->Stop();
  status_ = SoundSource::Ended;
}

// For the first camera of a frame, so that all of them see the same picture.
void Film::Draw() {
  if (decoder_ && std::exchange(hasChanged_, false)) picture_->Write(decoder_->Rgba8());
}
}  // namespace engine
