#include "game/live/screens/effect_count_down.h"

#include <array>
#include <cmath>

#include "engine/tween.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(EffectCountDown)

static constexpr int kBeat = 60, kBeats = 3;  // frames

void EffectCountDown::Awake() { Object()->SetActive(false); }

Task EffectCountDown::Play() {
  Object()->SetActive(true);
  for (frame_ = 0; frame_ < kBeat * kBeats; frame_ += !isAway_) {
    number_->value = kBeats - frame_ / kBeat;
    if (frame_ % kBeat == 0 && !isAway_)
      SoundSystem::Manager()->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_BEEP);
    Rebuild();
    co_await NextFrame();
  }
  Object()->SetActive(false);
}

void EffectCountDown::OnApplicationFocus(bool isFocused) {
  isAway_ = !isFocused;
  frame_ = -1;
}

void EffectCountDown::Build(Shape& shape) {
  const auto disc = [&](float radius, const Color& color) {
    shape.AddRound({vec2(-radius), vec2(2 * radius)}, {}, color, radius);
  };
  Color shadow = Look::ink;
  shadow.a = 0.55f;
  disc(90, shadow);
  disc(80, kWhite);
  disc(71, Look::poppy);

  const float share = float(frame_ % kBeat) / kBeat, radius = Lerp(200, 84, share);
  std::array<vec2, 65> ring;
  for (size_t i = 0; i < ring.size(); ++i) {
    const float angle = float(i) / 64 * 6.2831853f;
    ring[i] = vec2(std::cos(angle), std::sin(angle)) * radius;
  }
  shadow.a = 0.4f;
  shape.AddStroke(ring, 20, shadow);
  shape.AddStroke(ring, 13, kWhite);
  shape.AddStroke(ring, 6, Look::poppy);
}
}  // namespace Live::InGame
