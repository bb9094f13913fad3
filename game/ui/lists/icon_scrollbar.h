// A row of icons, one for each page. The icon of the current page is lit.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class IconPagerObject : public Component {
  FIELDS_OF(IconPagerObject, Component, onContainer, offContainer)

 public:
  void IconStateChange(bool isActive);

 private:
  Ref<GameObject> onContainer, offContainer;  // the looks of a lit and of an unlit icon
};

class IconScrollbar : public Component {
  FIELDS_OF(IconScrollbar, Component, areaRect, iconPagerObject, direction, IconCountMax, AutoDistance)

 public:
  enum Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
  Direction direction = LeftToRight;
  int IconCountMax = 3;
  bool AutoDistance = false;  // the area takes the length of all icons
  float value = 0;            // from 0 for the first icon to 1 for the last one

  void LateUpdate() override;

 private:
  void SetUp();
  Ref<GameObject> areaRect;
  Ref<IconPagerObject> iconPagerObject;  // the original that is copied
  std::vector<Ref<IconPagerObject>> icons_;
};
NAMES(IconScrollbar::Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)
}  // namespace VX
