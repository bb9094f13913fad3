#include "game/ui/lists/icon_pager.h"

namespace Live {
REGISTER(IconPager)

void IconPager::SetIndex(int index) {
  const int last = IconCountMax - 1;
  value = last > 0 ? float((index % IconCountMax + IconCountMax) % IconCountMax) / float(last) : 0;
}
}  // namespace Live
