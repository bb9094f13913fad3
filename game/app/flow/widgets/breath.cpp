// Lets its object swell and shrink slowly with the music, so that the eye finds it.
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
  void Update() override {
    const double angle = 2 * std::numbers::pi * SoundSystem::Manager()->Beat() / 4;
    Object()->localScale = vec3(vec2(1 + (Ui::isCalm ? 0 : most) * float(0.5 - 0.5 * std::cos(angle))), 1);
  }
};
REGISTER(Breath)
}  // namespace Live
