#include "engine/core/core.h"

namespace engine {
double MusicTime() { return 0; }
void StepSounds() {}
void OpenSoundCard() {}
}  // namespace engine
