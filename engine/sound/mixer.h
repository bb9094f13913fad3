// All that sounds: the card, or a mixer without one, and the thread that decodes.
#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/sound.h"
#include "engine/sound/cue_sheet.h"
#include "engine/sound/heard_clock.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {
// A cue of a sheet; an effect keeps its samples in a buffer of the mixer.
struct Sound {
  Sound(const Cue& cue, std::shared_ptr<const Bank> bank) : cue(cue), bank(std::move(bank)) {}
  ~Sound() { Forget(); }
  void Forget();
  const Cue cue;
  const std::shared_ptr<const Bank> bank;
  unsigned buffer = 0;
};

// One play of a cue. Samples are counted from its start, on through all loops.
struct Voice {
  Voice(std::shared_ptr<Sound> sound, double from, bool loops);
  int64_t PlaceInCue(int64_t sample) const;
  bool IsStream() const { return !sound->cue.isEffect; }

  const std::shared_ptr<Sound> sound;
  const int64_t loopStart, loopEnd, from;
  const int64_t length;  // without end when it loops

  // Of the main thread.
  Ref<SoundSource> owner;
  SoundSource::Status status = SoundSource::Preparing;
  double heard = 0;  // samples; what is mixed is further on
  float fade = 1, fadeSeconds = 0;

  // Under the mixer's lock.
  unsigned source = 0;
  bool isPaused = false;
  bool plays = false;     // else it waits: for samples, for the end of a pause
  double next = 0;        // and begins with this one
  bool isSilent = false;  // since the last frame: now it can be halted without a click
  float gain = -1, pitch = 1;
  int64_t given = 0, taken = 0;          // samples put into the source's queue, and taken off it again
  double markSample = 0, markClock = 0;  // which sample was mixed at which moment of the card's clock

  std::unique_ptr<Stream> stream;  // of the thread that decodes; none: it cannot be read, and silence takes its place
};

class Mixer {
 public:
  static Mixer& Get();  // opens at the first use
  static Mixer* GetIfOpen();
  static bool wantsCard;  // else it mixes for nobody, and its time is Now.real

  Mixer();
  ~Mixer();

  // All of the main thread.
  bool AddSheet(Id name, const std::string& cuePath, const std::string& bankPath);
  void RemoveSheet(Id name);
  std::shared_ptr<Sound> Find(Id sheet, Id cue) const;
  void Play(SoundSource& owner, std::shared_ptr<Sound> sound, float from);
  void SetPaused(Voice& voice, bool isPaused);
  void Hear(double real);  // finds out what is heard at this moment
  void TakeVolumes();

  // Without a card: how far one would have mixed at a moment, and how far behind it says that it is heard. Tests put an
  // uneven card in here.
  struct Progress {
    int64_t samples;
    double latency;
  };
  std::function<Progress(double real, int64_t even)> progress;         // `even`: what one would have mixed that is not
  std::function<void(const float* stereo, int64_t samples)> listener;  // gets what nobody hears

 private:
  void Open(ALCdevice_struct* card);
  void Close();
  void KeepCard(double real);
  void Mix(double real);
  void Begin(Voice& voice);
  static bool IsOver(const Voice& voice);
  void Gain(Voice& voice);
  void Look(Voice& voice, double clock);

  void Work();
  void ReadClock(std::unique_lock<std::mutex>& lock);
  std::shared_ptr<Voice> Hungriest();
  std::shared_ptr<Sound> NextToLoad();
  void Feed(const std::shared_ptr<Voice>& voice, std::unique_lock<std::mutex>& lock);
  void Load(const std::shared_ptr<Sound>& sound, std::unique_lock<std::mutex>& lock);

  ALCdevice_struct* device_ = nullptr;
  ALCcontext_struct* context_ = nullptr;
  bool hasCard_ = false;
  double nextTry_ = 0;   // to get a card, while one is wanted and there is none
  double patience_ = 3;  // seconds until then, more from try to try
  double begin_ = -1;    // without a card: the moment of the first sample,
  int64_t mixed_ = 0;    // how many there were since,
  double skipped_ = 0;   // and how many seconds of silence were not mixed at all
  std::unordered_map<Id, std::unordered_map<Id, std::shared_ptr<Sound>>> sheets_;

  std::mutex mutex_;  // of what follows
  std::condition_variable wake_, fed_;
  std::vector<std::shared_ptr<Voice>> voices_;
  std::deque<std::shared_ptr<Sound>> toLoad_;
  HeardClock clock_;
  bool isOver_ = false;
  std::atomic<bool> isLost_ = false;
  std::thread worker_;
};
}  // namespace engine
