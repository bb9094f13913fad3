// Pages side by side in a window. They go on by themselves and follow a finger; dots tell which one is seen.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"

namespace Gallery {
using namespace engine;

class Slides : public Widget {
  FIELDS_OF(Slides, Widget, pages_, dots_, seconds)

 public:
  float seconds = 5;  // each page stays

  void Update() override;
  bool TakesDrag(vec2 way) override { return way.x * way.x > 1 && way.x * way.x > way.y * way.y; }
  void OnDown(const Touch&) override;
  void OnDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;
  void OnClick(const Touch&) override { Go(1); }

 private:
  void Go(int pages);
  void Show();
  std::vector<Ref<GameObject>> pages_;
  std::vector<Ref<Plate>> dots_;
  float at_ = 0;  // in pages, and on and on
  float from_ = 0, finger_ = 0, stays_ = 0;
  bool isHeld_ = false;
  Tween move_;
};
}  // namespace Gallery
