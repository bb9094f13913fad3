#include "game/live/screens/hud/fever_gauge.h"

#include <cmath>

#include <glm/trigonometric.hpp>

#include "engine/tween.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(FeverGauge)

void FeverGauge::LateUpdate() {
  if (!game_) return;
  const InGameData& data = game_->data;
  const float gained = data.FeverGauge - std::exchange(gauge_, data.FeverGauge);
  const float fill = data.MaxFeverGauge > 0 ? data.FeverGauge / float(data.MaxFeverGauge) : 0;
  Shown next = shown_;
  next.fill = fill < shown_.fill || fill - shown_.fill < 1e-3f ? fill : Lerp(shown_.fill, fill, 0.2f);
  next.white = Clamp01(shown_.white + (game_->feverManager.IsFeverGaugeMax() ? 0.07f : -1.0f));
  next.swell = std::max(shown_.swell - 0.08f, 0.0f);
  if (gained > 0) next.swell = gained < 10 ? 0.5f : 1;  // star notes gain 10 or more
  if (!(std::exchange(shown_, next) == next)) Rebuild();
  CountDown();
  if (std::exchange(isFever_, data.IsFeverMode) != data.IsFeverMode && game_->IsMusicGamePlaying()) {
    using Sound = LiveSoundManager::FixedSoundType;
    SoundSystem::Manager()->PlayInGameFixedSE(isFever_ ? Sound::SE_FEVER_START : Sound::SE_FEVER_END, false);
  }
}

void FeverGauge::CountDown() {
  const double left = game_->feverManager.CountDown(game_->notes.ElapsedTime());
  disc_->SetActive(left > 0);
  if (left <= 0) return;
  seconds_->value = int(std::ceil(left));
  const float since = float(seconds_->value - left);
  disc_->localScale = vec3(1 + 0.35f * (1 - EaseAt(Ease::OutCubic, Clamp01(since / 0.3f))));
}

void FeverGauge::Build(Shape& shape) {
  constexpr float middle = 186, pitch = 7;  // radii round a point below the gauge
  const auto draw = [&](float radius, float width, const Color& color, float share) {
    constexpr float from = 147.6f, angle = 115.2f;
    constexpr int pieces = 44;
    std::array<vec2, pieces + 1> arc;
    const int count = std::max(1, Ceil(share * pieces));
    for (int i = 0; i <= count; ++i) {
      const float at = glm::radians(from - angle * std::min(float(i) / pieces, share));
      arc[size_t(i)] = vec2(std::cos(at), std::sin(at)) * radius;
    }
    shape.AddStroke(std::span(arc).first(size_t(count) + 1), width, color);
  };
  Color back = Look::ink;
  back.a = 0.78f;
  draw(middle, 46, back, 1);
  if (shown_.white > 0) draw(middle, 38 * EaseAt(Ease::OutBack, shown_.white), kWhite, 1);
  constexpr float ahead[] = {0, 0.03f, 0.01f, 0.04f, 0.02f};
  for (size_t i = 0; i < 5; ++i) {
    const float radius = middle + pitch * (2 - float(i));
    if (shown_.white <= 0) draw(radius, 4.5f, Look::staff, 1);
    const float fill = std::min(shown_.fill + ahead[i] * Clamp01(shown_.fill * 10), 1.0f);
    if (fill > 0.001f) draw(radius, 4.5f + shown_.white + 1.5f * shown_.swell, Look::lines[i], fill);
  }
}
}  // namespace Live::InGame
