// Lets a small figure step on the beat of the menus' music. With a speed it walks on to the right.
#include <cmath>
#include <numbers>

#include "engine/frame.h"
#include "engine/object.h"

namespace Ui {
using namespace engine;

class Steps : public Component {
  FIELDS_OF(Steps, Component, after, speed)

 public:
  float after = 0;  // in beats
  float speed = 0;  // units a second

  void Awake() override { floor_ = Object()->localPosition.y; }
  void Update() override {
    constexpr double beat = 60.0 / 96, height = 12;
    const double step = Now.time / beat + after;
    Object()->localPosition.y = floor_ + float(std::abs(std::sin(step * std::numbers::pi)) * height);
    Object()->localPosition.x += speed * Now.delta;
  }

 private:
  float floor_ = 0;
};
REGISTER(Steps)
}  // namespace Ui
