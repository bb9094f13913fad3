#include "game/app/flow/widgets/count_badge.h"

namespace Live {
REGISTER(CountBadge)

void CountBadge::SetCount(int count) {
  Object()->SetActive(count > 0);
  numText->text = count > maxCount ? Format("{0}+", maxCount) : std::to_string(count);
  Object()->size.x = Object()->size.y * (numText->text.size() > 2 ? 1.35f : 1);
}
}  // namespace Live
