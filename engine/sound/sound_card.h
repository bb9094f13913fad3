// Opens the sound card, or a silent one that mixes only when it is told to.
#pragma once

#include <memory>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {
struct SoundCard {
  static ALCdevice_struct* Find();              // null: there is none
  explicit SoundCard(ALCdevice_struct* found);  // null: a silent one
  ~SoundCard();                                 // frees also what was loaded onto it
  SoundCard(const SoundCard&) = delete;

  const bool isHeard;
  ALCdevice_struct* const device;
  ALCcontext_struct* context = nullptr;   // null: it does not work
  double Seconds(double& latency) const;  // the position of its clock, and how much later one hears it

  // Opens it on another thread, because that takes up to 0.1 s.
  static void OpenAhead(bool isHeard);
  static bool IsOpenAhead();
  static bool IsAwaited();  // OpenAhead was called, and TakeAhead was not
  static std::shared_ptr<SoundCard> TakeAhead();
};
}  // namespace engine
