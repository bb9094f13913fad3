// A row of icons for pages that count on beyond both ends: -1 is the last one.
#pragma once

#include "game/ui/lists/icon_scrollbar.h"

namespace Live {
class IconPager : public VX::IconScrollbar {
  FIELDS_OF(IconPager, VX::IconScrollbar)

 public:
  void SetUp(int maxIconCount) { IconCountMax = maxIconCount; }
  void SetIndex(int index);
};
}  // namespace Live
