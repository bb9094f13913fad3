#include "game/app/flow/figures/steps.h"

#include <cmath>
#include <numbers>

#include "game/sound/sound_system.h"
#include "game/ui/effects/calm.h"

namespace Live {
REGISTER(Steps)

void Steps::Update() {
  const double step = SoundSystem::Manager()->Beat() + after;
  Object()->localPosition.y = floor_ + (Ui::isCalm ? 0 : height) * float(std::abs(std::sin(step * std::numbers::pi)));
  Object()->localPosition.x += speed * Now.delta;
}
}  // namespace Live
