/*
 * Runs a carousel without ends. The position at_ is counted in pages and is not wrapped; the
 * timer, a tap and a finger just change it, and Show folds it to place the pages and light the
 * dots.
 */
#include "game/gallery/slides.h"

#include <cmath>

namespace Gallery {
REGISTER(Slides)

void Slides::Update() {
  if (isHeld_) return;
  stays_ += Now.delta;
  if (stays_ >= seconds) Go(1);
  Show();
}
void Slides::Go(int pages) {
  stays_ = 0;
  move_.Stop();
  // Rounding first gives a whole page even from the middle of a move: from 1.4 one page on is 2.
  move_ = Animate(this, at_, std::round(at_) + float(pages), 0.28f, Ease::OutQuart);
}
void Slides::OnDown(const Touch&) { stays_ = 0; }
void Slides::OnDrag(const Touch& touch) {
  const float finger = touch.On(*Object()).x;
  if (!std::exchange(isHeld_, true)) {
    move_.Stop();
    finger_ = finger;
    from_ = at_;
  }
  at_ = from_ - (finger - finger_) / Object()->Area().size.x;
  Show();
}
// A short way is enough: whoever moves a page wants the next one.
void Slides::OnEndDrag(const Touch&) {
  const float way = at_ - from_;
  isHeld_ = false;
  at_ = std::abs(way) > 0.15f ? at_ : from_;
  // A swipe turns at least one page: 0.2 rounds to 0 but goes 1, and -1.6 goes -2.
  const float to =
      std::round(from_) + (std::abs(way) > 0.15f ? std::copysign(std::max(1.0f, std::round(std::abs(way))), way) : 0);
  stays_ = 0;
  move_ = Animate(this, at_, to, 0.28f, Ease::OutQuart);
}
void Slides::Show() {
  const auto count = float(pages_.size());
  // With 3 pages, 2 becomes -1, so the last page stands left of the first.
  const auto around = [&](float x) { return x - std::floor(x / count + 0.5f) * count; };  // the nearest copy
  for (size_t i = 0; i < pages_.size(); ++i) {
    const float away = around(float(i) - at_), near = Clamp01(1 - std::abs(away));
    pages_[i]->localPosition.x = away * Object()->Area().size.x;
    pages_[i]->SetActive(near > 0);
    if (i >= dots_.size()) continue;
    constexpr Color ink{0.071f, 0.204f, 0.247f, 1};
    dots_[i]->Object()->size.x = 10 + 10 * near;
    dots_[i]->color = Lerp(kWhite, ink, near);
  }
}
}  // namespace Gallery
