// A badge on the corner of a button with the number of new things: "3", or "99+". It is hidden when the number is 0.
#pragma once

#include "engine/text.h"
#include "game/framework/words.h"

namespace Live {
class CountBadge : public Component {
  FIELDS_OF(CountBadge, Component, numText, maxCount)

 public:
  Ref<Text> numText;
  int maxCount = 99;
  void SetCount(int count);
};
}  // namespace Live
