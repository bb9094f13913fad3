// Plays sounds on the sound card, and decodes the streams on a thread of its own.
#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "engine/sound.h"
#include "engine/sound/cue_sheet.h"
#include "engine/sound/heard_clock.h"
#include "engine/sound/sound_card.h"

namespace engine {
// Begins to open the mixer, before the first frame. Without this call, or without a sound card, sounds are mixed
// silently and follow Now.real.
void OpenMixer(bool hasCard);
double MusicTime();                       // the position in the song at Now.real, in each frame
void StepSounds();                        // after late updates
void SaveSound(const std::string& path);  // without a card: writes all sound from now on to a WAV file

// A loaded cue, or the sound of a film.
struct Sound {
  // `open` is called by the decoding thread. Null: the sound is silent.
  using Open = std::function<std::unique_ptr<SampleReader>()>;
  Sound(const Cue& cue, Open open) : cue(cue), open(std::move(open)) {}
  ~Sound();
  unsigned Buffer() const { return card.expired() ? 0 : buffer; }  // 0: it is not loaded
  const Cue cue;
  const Open open;
  // The samples of an effect, in the memory of the card on which they were loaded.
  std::weak_ptr<SoundCard> card;
  unsigned buffer = 0;
};

// A cue that is playing. Sample numbers keep increasing when it loops.
struct Voice {
  Voice(std::shared_ptr<Sound> sound, double from, bool loops);
  int64_t PlaceInCue(int64_t sample) const;
  bool IsStream() const { return !sound->cue.isEffect; }

  const std::shared_ptr<Sound> sound;
  const int64_t loopStart, loopEnd, from;
  const int64_t length;  // the largest number if it loops

  // Used by the main thread only.
  Ref<SoundSource> owner;
  SoundSource::Status status = SoundSource::Preparing;
  double heard = -1;  // the sample that the player hears; the mixer is ahead of it. Below 0: he hears nothing yet
  float fade = 1, fadeSeconds = 0;

  // Protected by the mixer's mutex.
  unsigned source = 0;
  bool isPaused = false;
  bool plays = false;     // false: waits for samples or for the end of a pause
  double next = 0;        // the sample with which it will start
  bool isSilent = false;  // the volume has been 0 since the last frame, so it can be paused without a click
  float gain = -1, pitch = 1;
  int64_t given = 0, taken = 0;          // samples that were added to the OpenAL queue, and removed from it
  double markSample = 0, markClock = 0;  // a sample, and the time on the card's clock when it was mixed

  std::unique_ptr<SampleReader> stream;  // used by the decoding thread only; null: unreadable, replaced by silence
};

class Mixer {
 public:
  static Mixer& Get();  // created at the first use
  static Mixer* GetIfOpen();
  static bool wantsCard;  // false: mixes silently, and follows Now.real
  // Everything is mixed so much louder than its file, so that half of the greatest volume is as loud as other programs.
  // On a card, a limiter keeps the greatest one from clipping.
  static constexpr float loudness = 2;

  Mixer();
  ~Mixer();

  // For the main thread only.
  void KeepLoaded(const std::shared_ptr<Sound>& effect);
  void Stop(const Sound& sound);
  void Play(SoundSource& owner, std::shared_ptr<Sound> sound, float from);
  void SetPaused(Voice& voice, bool isPaused);
  void Hear(double real);  // updates the positions of all voices
  void TakeVolumes();

  // Simulates a sound card in tests: the number of mixed samples at a given time, and the latency that the card
  // reports. `even` is the number of samples that a perfect card would have mixed.
  struct Progress {
    int64_t samples;
    double latency;
  };
  using Card = std::function<Progress(double real, int64_t even)>;
  void Simulate(Card card);  // null: a perfect one
  // All sounds continue where the player has last heard them; without a card silently.
  void ChangeTo(ALCdevice_struct* card);
  std::function<void(const float* stereo, int64_t samples)> listener;  // receives the output of the silent mixer

 private:
  void Open(std::shared_ptr<SoundCard> card);
  void Close();
  void KeepCard(double real);
  void Mix(double real);
  void Begin(Voice& voice);
  static bool IsOver(const Voice& voice);
  void Gain(Voice& voice);
  void Follow(Voice& voice, double clock);  // what the player hears of it

  void Work();
  void ReadClock(std::unique_lock<std::mutex>& lock);
  std::shared_ptr<Voice> Hungriest();
  std::shared_ptr<Sound> NextToLoad();
  void Feed(const std::shared_ptr<Voice>& voice, std::unique_lock<std::mutex>& lock);
  void Decode(Voice& voice, int64_t from, int64_t count);  // into the block
  void Load(const std::shared_ptr<Sound>& sound, std::unique_lock<std::mutex>& lock);

  std::shared_ptr<SoundCard> card_;
  double nextTry_ = 0;   // the time of the next attempt to open a lost card again
  double patience_ = 3;  // seconds between the attempts; grows with each of them
  // Without a card: the time of the first sample, the number of mixed samples, and seconds of silence that were
  // skipped.
  double begin_ = -1;
  int64_t mixed_ = 0;
  double skipped_ = 0;
  Card simulated_;

  std::mutex mutex_;  // protects the members below
  std::condition_variable wake_, fed_;
  std::vector<std::shared_ptr<Voice>> voices_;
  std::vector<std::weak_ptr<Sound>> effects_;  // those that are kept on the card
  size_t loaded_ = 0;                          // how many of these, from the first one on, are there
  HeardClock clock_;
  bool isOver_ = false;
  std::atomic<bool> isLost_ = false;
  std::atomic<bool> isForNobody_ = false;  // there should be a card and is none, so streams need not be decoded
  std::vector<int16_t> block_;             // of a stream; used by the worker only
  std::thread worker_;
};
}  // namespace engine
