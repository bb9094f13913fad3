#include "engine/sound.h"

#include <sndfile.h>

#include "engine/core/core.h"
#include "engine/files.h"
#include "engine/sound/mixer.h"

namespace engine {
REGISTER(SoundSource)

static std::unordered_map<Id, std::unordered_map<Id, std::shared_ptr<Sound>>> sheets;

static std::shared_ptr<Sound> Find(Id sheet, Id cue) {
  const auto sounds = sheets.find(sheet);
  if (sounds == sheets.end()) return nullptr;
  const auto sound = sounds->second.find(cue);
  return sound == sounds->second.end() ? nullptr : sound->second;
}

bool CueSheets::Add(Id sheet, const std::string& cuePath, const std::string& bankPath) {
  if (sheets.contains(sheet)) return true;
  CueList list;
  const auto bank = Bank::Open(bankPath);
  if (!bank || !FromJson(Files::Read(cuePath).value_or(""), list)) {
    LogError("the sounds {0} cannot be read", bank ? cuePath : bankPath);
    return false;
  }
  if (const std::string mistake = MistakeIn(list, bank->Size()); !mistake.empty()) {
    LogError("{0}: {1}", cuePath, mistake);
    return false;
  }
  auto& sounds = sheets[sheet];
  for (const Cue& cue : list.cues) {
    const auto sound = std::make_shared<Sound>(cue, [=] { return std::make_unique<Stream>(bank, cue); });
    sounds.emplace(Id(cue.name), sound);
    if (cue.isEffect) Mixer::Get().KeepLoaded(sound);
  }
  return true;
}
void CueSheets::Remove(Id sheet) {
  const auto found = sheets.find(sheet);
  if (found == sheets.end()) return;
  if (Mixer* mixer = Mixer::GetIfOpen())
    for (const auto& [cue, sound] : found->second) mixer->Stop(*sound);
  sheets.erase(found);
}
float CueSheets::Length(Id sheet, Id cue) {
  const auto sound = Find(sheet, cue);
  return sound ? float(sound->cue.length) / soundRate : 0;
}

void SoundSource::Play(float from) {
  const auto sound = Find(sheet, cue);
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
  return voice_ && voice_->heard >= 0 ? (double(voice_->from) + voice_->heard) / soundRate : 0;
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
