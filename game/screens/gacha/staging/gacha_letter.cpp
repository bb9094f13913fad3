#include "game/screens/gacha/staging/gacha_letter.h"

#include <cmath>

#include "engine/tween.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(GachaLetter)

// The ring swings a little until somebody takes it.
void GachaLetter::Update() {
  if (!home_) home_ = ring_->localPosition.x;
  if (!isHeld_ && !isOpened_) ring_->localPosition.x = home_ + 12 * (1 - std::cos(float(Now.time) * 4));
}
void GachaLetter::OnDown(const Touch& touch) {
  isHeld_ = true;
  grip_ = touch.On(*Object()).x;
}
void GachaLetter::OnDrag(const Touch& touch) { Pull(std::max(touch.On(*Object()).x - grip_, 0.0f)); }
void GachaLetter::OnUp(const Touch& touch) {
  isHeld_ = false;
  if (touch.phase != Touch::Canceled) isOpened_ = true;
}
void GachaLetter::Pull(float x) {
  if (isOpened_) return;
  ring_->localPosition.x = home_ + x;
  ways_->SetActive(x < 40);
  const float from = lines_.front()->points.front().x, length = lines_.front()->points.back().x - from;
  for (const Ref<Stroke>& line : lines_) line->begin = x > 0 ? (ring_->localPosition.x - from) / length : 0;
}

Task GachaLetter::Open() {
  co_await Until([this] { return isOpened_; });
  SoundSystem::Manager()->PlaySe("gacha_envelope");
  hint_->SetActive(false);
  ways_->SetActive(false);
  for (size_t i = 0; i < lines_.size(); ++i)
    Animate(lines_[i], lines_[i]->begin, 1, 0.28f, Ease::InCubic).After(0.03f * float(i / 2));
  Animate(ring_, ring_->localPosition.x, 900, 0.34f, Ease::InCubic);
  co_await Seconds(0.3f);
  co_await Animate(seal_, seal_->localScale, vec3(0), 0.2f, Ease::InBack);
  co_await Animate(flap_, flap_->localScale, vec3(1, -0.9f, 1), 0.3f, Ease::OutBack);
  const Ref<Group> all = Object()->Get<Group>();
  Animate(Object(), Object()->localPosition, vec3(0, -160, 0), 0.3f, Ease::InCubic);
  Animate(all, all->alpha, 0, 0.3f).Then([this] { Object()->SetActive(false); });
}
}  // namespace Live
