#include "engine/sound.h"

#include <sndfile.h>

#include "engine/core/core.h"
#include "engine/sound/mixer.h"

namespace engine {
REGISTER(SoundSource)

bool CueSheets::Add(Id sheet, const std::string& cuePath, const std::string& bankPath) {
  return Mixer::Get().AddSheet(sheet, cuePath, bankPath);
}
void CueSheets::Remove(Id sheet) {
  if (Mixer* mixer = Mixer::GetIfOpen()) mixer->RemoveSheet(sheet);
}
float CueSheets::Length(Id sheet, Id cue) {
  const auto sound = Mixer::Get().Find(sheet, cue);
  return sound ? float(sound->cue.length) / soundRate : 0;
}

void SoundSource::Play(float from) {
  const auto sound = Mixer::Get().Find(sheet, cue);
  if (sound) return Mixer::Get().Play(*this, sound, from);
  LogError("there is no sound {0} in {1}", cue.Text(), sheet.Text());
  voice_ = nullptr;
  isMissing_ = true;
}
void SoundSource::Stop(float fadeSeconds) {
  if (!voice_) return;
  if (fadeSeconds > 0) voice_->fadeSeconds = fadeSeconds;
  else voice_->status = Stopped;
}
void SoundSource::SetPaused(bool isPaused) {
  if (voice_) Mixer::Get().SetPaused(*voice_, isPaused);
}
bool SoundSource::IsPaused() const { return voice_ && voice_->isPaused; }
SoundSource::Status SoundSource::GetStatus() const { return voice_ ? voice_->status : isMissing_ ? Error : Stopped; }
double SoundSource::Position() const {
  return voice_ && voice_->heard > 0 ? (double(voice_->from) + voice_->heard) / soundRate : 0;
}
std::optional<double> SoundSource::Beat() const {
  if (!voice_ || voice_->sound->cue.bpm <= 0) return {};
  const Cue& music = voice_->sound->cue;
  return (Position() - music.firstBeat) * music.bpm / 60;
}

static Ref<SoundSource> leader;
static Id ledCue;
static double music = 0;
void SoundSource::LeadMusic() {
  leader = this;
  ledCue = cue;
  music = Position();
}

double MusicTime() {
  if (Mixer::wantsCard && SoundCard::IsOpenAhead()) Mixer::Get();
  Mixer* mixer = Mixer::GetIfOpen();
  if (mixer) mixer->Hear(Now.real);
  // When the sound has been destroyed or plays another cue, the position stays where the song ended.
  if (leader && leader->cue == ledCue) music = leader->Position();
  return music;
}
void StepSounds() {
  if (Mixer* mixer = Mixer::GetIfOpen()) mixer->TakeVolumes();
}
void SaveSound(const std::string& path) {
  SF_INFO about{};
  about.samplerate = soundRate;
  about.channels = 2;
  about.format = SF_FORMAT_WAV | SF_FORMAT_FLOAT;
  const std::shared_ptr<SNDFILE> file(sf_open(path.c_str(), SFM_WRITE, &about), sf_close);
  if (!file) return LogError("the sound {0} cannot be written", path);
  Mixer::Get().listener = [file](const float* stereo, int64_t samples) {
    sf_writef_float(file.get(), stereo, samples);
  };
}
void OpenMixer(bool hasCard) {
  Mixer::wantsCard = hasCard;
  SoundCard::OpenAhead(hasCard);
}
}  // namespace engine
