// Lets its object swell and shrink slowly, so that the eye finds what is new.
#include <cmath>
#include <numbers>

#include "engine/frame.h"
#include "engine/object.h"

namespace Ui {
using namespace engine;

class Breath : public Component {
  FIELDS_OF(Breath, Component, most)

 public:
  float most = 0.1f;  // how much larger it becomes
  void Update() override {
    constexpr double seconds = 2;
    const double angle = 2 * std::numbers::pi * std::fmod(Now.time, seconds) / seconds;
    Object()->localScale = vec3(vec2(1 + most * float(0.5 - 0.5 * std::cos(angle))), 1);
  }
};
REGISTER(Breath)
}  // namespace Ui
