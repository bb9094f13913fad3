// A toggle that shows and hides any number of objects, and gives pictures other colors.
#pragma once

#include "engine/button.h"
#include "game/framework/words.h"

namespace Live {
class ToggleExtension : public Toggle {
  FIELDS_OF(ToggleExtension, Toggle, activeObjects, deactiveObjects, colorChanges, IsInvalidTap)

 public:
  struct ColorSetting {
    Ref<Widget> targetImage;
    Color activeColor = kWhite, deactiveColor = kWhite;
    FIELDS(ColorSetting, targetImage, activeColor, deactiveColor)
  };
  std::vector<Ref<GameObject>> activeObjects, deactiveObjects;  // visible while it is on, and while it is off
  std::vector<ColorSetting> colorChanges;
  bool IsInvalidTap = false;                       // only the program switches it
  Event<> onClick;                                 // not when the player taps the one of a group that is on already
  std::function<void(bool)> onValueChangedAction;  // besides the listeners of Changed

  void Awake() override;
  bool Accepts(const Touch&) override { return !IsInvalidTap; }
  void OnClick(const Touch& touch) override;
  void BeforeDrawing() override;
};
}  // namespace Live
