// How much is new, on the corner of a button: "3", or "99+". Nothing new hides it.
#pragma once

#include "engine/canvas.h"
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
