// A row of icons, one for each page, of which that of the current page is lit.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class IconPagerObject : public Component {
  FIELDS_OF(IconPagerObject, Component, onContainer, offContainer)

 public:
  void IconStateChange(bool isActive);

 private:
  Ref<GameObject> onContainer, offContainer;  // shown while it is lit, and while it is not
};

class IconScrollbar : public Component {
  FIELDS_OF(IconScrollbar, Component, areaRect, iconPagerObject, direction, IconCountMax, AutoDistance)

 public:
  enum Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
  Direction direction = LeftToRight;
  int IconCountMax = 3;
  bool AutoDistance = false;  // the area becomes as long as the icons need
  float value = 0;            // from 0, the first icon, to 1

  void LateUpdate() override;

 private:
  void SetUp();
  Ref<GameObject> areaRect;
  Ref<IconPagerObject> iconPagerObject;  // is copied
  std::vector<Ref<IconPagerObject>> icons_;
};
NAMES(IconScrollbar::Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)
}  // namespace VX
