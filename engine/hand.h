// A finger of the program itself, for automatic players. Its touches take the same way as those of a real one, and
// reach only what a player could touch too.
#pragma once

#include "engine/widget.h"

namespace engine::Hand {
// Taps the widget wherever it can be touched, or only within a part of it, like a cell of a list. False: it is hidden,
// lies outside of the screen, or something covers it.
bool Tap(const Widget& widget, const Ref<GameObject>& part = nullptr);
void PressBack();
}  // namespace engine::Hand
