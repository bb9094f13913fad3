#include "game/live/screens/hud/hp_gauge.h"

#include <cmath>

#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(HpGauge)

void HpGauge::Awake() { whole_ = bar_->Object()->size.x; }

void HpGauge::LateUpdate() {
  if (!game_ || game_->data.MaxHp <= 0) return;  // no game has started
  const InGameData& data = game_->data;
  const float rate = Clamp01(data.Hp / data.MaxHp);
  Move(rate);
  const bool isLow = rate > 0 && rate <= 0.25f;
  if (!std::exchange(isLow_, isLow) && isLow)
    SoundSystem::Manager()->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_LIFE_LOW, false);
  if (const int life = int(std::ceil(data.Hp)); std::exchange(shown_, life) != life)
    number_->text = Format("{0}", life);
}

void HpGauge::Move(float target) {
  constexpr float oneFrameMoveRate = 0.05f, minMoveRate = 0.0003f;
  const float gap = target - currentRate_, step = std::max(minMoveRate, std::abs(gap) * oneFrameMoveRate);
  const bool isRising = gap > 0;
  currentRate_ = std::abs(gap) <= step ? target : currentRate_ + (isRising ? step : -step);
  if (gap >= 0) before_ = target;

  // The bar is never shorter than a dot while any life is left.
  const auto widthOf = [&](float rate) { return rate > 0 ? std::max(rate * whole_, bar_->Object()->size.y) : 0; };
  bar_->Object()->size.x = widthOf(currentRate_);
  bar_->color = currentRate_ > 0.5f ? Look::mint : currentRate_ > 0.25f ? Look::lemon : Look::poppy;
  change_->Object()->size.x = widthOf(before_);
  change_->color = isRising ? kWhite : currentRate_ > 0.25f ? Look::poppy : Look::rose;
  swell_ = Lerp(swell_, float(isRising), 0.2f);
  heart_->Object()->localScale = vec3(1 + 0.25f * swell_);
  heart_->color = Lerp<Color>(Look::rose, Look::mint, swell_);
}
}  // namespace Live::InGame
