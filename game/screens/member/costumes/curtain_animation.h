// A striped curtain before everything else. It is cloth that comes from both sides, and sways when it is touched.
//
//   curtain_->PlayCloseAnimation([this] { ChangeModel(); });
//   curtain_->PlayOpenAnimation([this] { ShowButtons(); });
#pragma once

#include <array>

#include "engine/cloth.h"
#include "engine/tween.h"
#include "engine/widget.h"

namespace Live {
using namespace engine;

class CurtainAnimation : public Widget {
  FIELDS_OF(CurtainAnimation, Widget)

 public:
  // A callback comes once, unless another movement begins before.
  void PlayCloseAnimation(std::function<void()> callback);
  void PlayOpenAnimation(std::function<void()> callback);
  bool isCloseCurtain() const { return way_ == 1; }
  // Swings the cloth below one of its rows, counted from the top; the hem by `strength` metres.
  void ExecuteShakeTween(int row, float strength, float seconds, int swings);

  void Awake() override;
  void Update() override;
  void Build(Shape& shape) override;

 private:
  void Move(float to, std::function<void()> callback);
  void Feel(const Touch& touch);
  void Hang();
  vec3 PlaceOf(int side, int strand, int row) const;  // of the cloth, if it did not swing
  void AddFold(Shape& shape, int side, int fold) const;
  void AddTop(Shape& shape, const Rect& all) const;

  float way_ = 0;  // 0: beside the screen, 1: closed
  Tween tween_, push_;
  vec2 size_{0};
  std::array<Cloth, 2> sides_;  // the left one first
  Cloth::Capsule finger_;
  struct {
    int row = 0, swings = 0;
    float strength = 0, rest = 0;  // rest: how much is still to come, 1 to 0
  } shake_;
  Tween shaking_;
};
}  // namespace Live
