#include "game/ui/widgets/toggle_extension.h"

namespace Live {
REGISTER(ToggleExtension)

void ToggleExtension::Awake() {
  Base::Awake();
  Changed.Add(this, [this](bool isOn) {
    if (onValueChangedAction) onValueChangedAction(isOn);
  });
  BeforeDrawing();
}
void ToggleExtension::OnClick(const Touch& touch) {
  const Ref<ToggleExtension> self = this;
  if (isUsable && !(group && IsOn())) onClick();
  if (self) Base::OnClick(touch);
}
void ToggleExtension::BeforeDrawing() {
  Base::BeforeDrawing();
  for (const Ref<GameObject>& object : activeObjects) object->SetActive(IsOn());
  for (const Ref<GameObject>& object : deactiveObjects) object->SetActive(!IsOn());
  for (const ColorSetting& change : colorChanges)
    if (change.targetImage) change.targetImage->color = IsOn() ? change.activeColor : change.deactiveColor;
}
}  // namespace Live
