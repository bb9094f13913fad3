// A popup whose contents move between two poses, a hidden and a shown one.
#pragma once

#include "engine/tween.h"
#include "game/ui/popup/popup_base.h"
#include "game/ui/sheets.h"

namespace VX {
class VX_SimplePopup : public VX_UI_PopupBase {
  FIELDS_OF(VX_SimplePopup, VX_UI_PopupBase, HideTransformData, ShowTransformData, curtain_, sheets_, close_)

 public:
  struct TransformData {
    float duration = 0;  // seconds of the movement to this pose
    float scaleTo = 1, alphaTo = 1;
    float positionX = 0, positionY = 0;  // relative to the position in the template
    Ease easing = Ease::Linear;
    FIELDS(TransformData, duration, scaleTo, alphaTo, positionX, positionY, easing)
  };
  TransformData HideTransformData{0.16f, 1, 0, 0, -24, Ease::InCubic};
  TransformData ShowTransformData{0.24f, 1, 1, 0, 0, Ease::OutQuint};

  virtual void OnPushCloseButton() { Close(); }
  void Awake() override;

 protected:
  void OnOpenBefore() override;
  Task OnOpenPopupStart() override;
  Task OnClosePopupStart() override;
  void OnChangedPopupActive(bool isActive) override;

 private:
  Task Move(TransformData to, float curtain);
  vec3 PlaceIn(const TransformData& pose) const;

  // All of these are optional.
  Ref<Image> curtain_;  // darkens everything behind the popup
  Ref<Ui::Sheets> sheets_;
  Ref<Button> close_;

  vec3 place_{0};
  float curtainAlpha_ = 0;
  std::vector<Tween> moves_;
};
}  // namespace VX
