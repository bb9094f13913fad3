// Lets its object swell and shrink slowly with the music, so that the eye finds it.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/object.h"
#include "game/framework/words.h"
#include "game/sound/sound_system.h"
#include "game/ui/effects/calm.h"

namespace Live {
class Breath : public Component {
  FIELDS_OF(Breath, Component, most)

 public:
  float most = 0.1f;  // how much larger it becomes
  // It grows in steps that are too small to be noticed. Nothing has to be drawn between them.
  void Update() override {
    constexpr float step = 0.7f;  // units
    const vec2 size = Object()->Area().size;
    const auto steps = float(std::max(1, Round(most * std::max(size.x, size.y) / step)));
    const double angle = 2 * std::numbers::pi * SoundSystem::Manager()->Beat() / 4;
    const float share = Ui::isCalm ? 0 : std::round(steps * float(0.5 - 0.5 * std::cos(angle))) / steps;
    Object()->localScale = vec3(vec2(1 + most * share), 1);
  }
};
REGISTER(Breath)
}  // namespace Live
