// The letter with the drawn cards. The player pulls its ribbon away, or just taps.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class GachaLetter : public Widget {
  FIELDS_OF(GachaLetter, Widget, lines_, ring_, ways_, seal_, flap_, hint_)

 public:
  Task Open();                       // ends when it is open; while it leaves, the cards come
  void Skip() { isOpened_ = true; }  // opens it for the player

  void OnDown(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  bool TakesDrag(vec2) override { return true; }
  void Build(Shape&) override {}
  void Update() override;

 private:
  void Pull(float x);

  std::vector<Ref<Stroke>> lines_;  // the ribbon
  Ref<GameObject> ring_, ways_;     // shows where to pull
  Ref<GameObject> seal_, flap_, hint_;
  float home_ = 0, grip_ = 0;
  bool isHeld_ = false, isOpened_ = false;
};
}  // namespace Live
