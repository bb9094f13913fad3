#include "engine/sound/sound_card.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <pthread.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>
#include <future>

#include "engine/log.h"
#include "engine/sound/cue_sheet.h"

namespace engine {
static void Ignore(const char*, int, const char*, int, const char*, ...) {}
// The game has its own message about a missing card. The libraries would print a dozen lines at every attempt.
static void SilenceLibraries() {
  setenv("ALSOFT_LOGLEVEL", "0", false);
  void* const alsa = dlopen("libasound.so.2", RTLD_LAZY);
  const auto set =
      alsa ? reinterpret_cast<int (*)(decltype(&Ignore))>(dlsym(alsa, "snd_lib_error_set_handler")) : nullptr;
  if (set) set(Ignore);
}

static void WriteSettings() {
  // An anonymous file, which the library reads at its first call.
  static const int file = memfd_create("sound", MFD_CLOEXEC);
  constexpr std::string_view settings =
      "[general]\nchannels = stereo\nfrequency = 48000\nperiod_size = 240\nperiods = 3\nhrtf = false\nrt-prio = 1\n"
      "sends = 0\n[pulse]\nallow-moves = true\n";
  if (file < 0 || write(file, settings.data(), settings.size()) != ssize_t(settings.size()))
    LogWarning("the sound card gets no settings");
  else setenv("ALSOFT_CONF", Format("/proc/self/fd/{0}", file).c_str(), true);
}

// The threads that speak to a sound server inherit the priority of this one. On a busy machine, they would otherwise
// come too late, and the music would have gaps. Where the system does not permit it, nothing changes.
ALCdevice* SoundCard::Find() {
  const auto open = [] {
    const sched_param lowest{.sched_priority = 1};
    pthread_setschedparam(pthread_self(), SCHED_RR, &lowest);
    return alcOpenDevice(nullptr);
  };
  return std::async(std::launch::async, open).get();
}

SoundCard::SoundCard(ALCdevice* found)
    : isHeard(found != nullptr), device(found ? found : alcLoopbackOpenDeviceSOFT(nullptr)) {
  // Without sends to effects, which no sound has, a source takes less memory.
  const int heard[] = {ALC_MAX_AUXILIARY_SENDS, 0, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  const int unheard[] = {ALC_MAX_AUXILIARY_SENDS,
                         0,
                         ALC_FORMAT_CHANNELS_SOFT,
                         ALC_STEREO_SOFT,
                         ALC_FORMAT_TYPE_SOFT,
                         ALC_FLOAT_SOFT,
                         ALC_FREQUENCY,
                         soundRate,
                         0};
  if (device) context = alcCreateContext(device, found ? heard : unheard);
}
SoundCard::~SoundCard() {
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
}

double SoundCard::Seconds(double& latency) const {
  ALCint64SOFT clock[2] = {};
  alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_LATENCY_SOFT, 2, clock);
  latency = double(clock[1]) * 1e-9;
  return double(clock[0]) * 1e-9;
}

// ---- ahead

static std::future<std::shared_ptr<SoundCard>> ahead;

void SoundCard::OpenAhead(bool isHeard) {
  if (isHeard) SilenceLibraries();
  WriteSettings();
  ahead = std::async(std::launch::async, [isHeard] { return std::make_shared<SoundCard>(isHeard ? Find() : nullptr); });
}
bool SoundCard::IsAwaited() { return ahead.valid(); }
bool SoundCard::IsOpenAhead() {
  return ahead.valid() && ahead.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
std::shared_ptr<SoundCard> SoundCard::TakeAhead() { return ahead.get(); }
}  // namespace engine
