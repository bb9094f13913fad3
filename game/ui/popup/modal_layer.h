// An unseen sheet over a rectangle, which takes every touch there while it is on.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class VX_UI_ModalLayer : public Widget {
  FIELDS_OF(VX_UI_ModalLayer, Widget, isActiveModal_)

 public:
  static Ref<VX_UI_ModalLayer> CreateModalLayer(Ref<GameObject> parent);  // over all of it, and off

  void SetActiveModal(bool isActive) { isActiveModal_ = isActive; }
  virtual bool IsActiveModal() const { return isActiveModal_; }

  void Awake() override;
  bool Accepts(const Touch&) override { return IsActiveModal(); }
  void Build(Shape&) override {}

 private:
  bool isActiveModal_ = false;
};
}  // namespace VX
