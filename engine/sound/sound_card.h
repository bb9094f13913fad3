// Opens the sound card, or a silent one that mixes only when it is told to.
#pragma once

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {
struct SoundCard {
  ALCdevice_struct* device = nullptr;
  ALCcontext_struct* context = nullptr;  // null: it does not work
  bool isHeard = false;

  static ALCdevice_struct* Find();                    // null: there is none
  static SoundCard Prepare(ALCdevice_struct* found);  // null: a silent one
  void Close() const;
  double Seconds(double& latency) const;  // the position of its clock, and how much later one hears it

  // Opens it on another thread, because that takes up to 0.1 s.
  static void OpenAhead(bool isHeard);
  static bool IsOpenAhead();
  static bool IsAwaited();  // OpenAhead was called, and TakeAhead was not
  static SoundCard TakeAhead();
};
}  // namespace engine
