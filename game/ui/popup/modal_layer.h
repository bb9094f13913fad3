// An invisible widget that takes every touch in its rectangle while it is active.
#pragma once

#include "engine/widget.h"
#include "game/framework/words.h"

namespace VX {
class VX_UI_ModalLayer : public Widget {
  FIELDS_OF(VX_UI_ModalLayer, Widget, isActiveModal_)

 public:
  static Ref<VX_UI_ModalLayer> CreateModalLayer(Ref<GameObject> parent);  // covers the parent, and is inactive at first

  void SetActiveModal(bool isActive) { isActiveModal_ = isActive; }
  virtual bool IsActiveModal() const { return isActiveModal_; }

  void Awake() override;
  bool Accepts(const Touch&) override { return IsActiveModal(); }
  void Build(Shape&) override {}

 private:
  bool isActiveModal_ = false;
};
}  // namespace VX
