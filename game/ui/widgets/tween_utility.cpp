#include "game/ui/widgets/tween_utility.h"

#include "engine/log.h"

namespace VX {
Ease VX_TweenUtility::ConvertEaseFromLegacyEase(int legacy) {
  using enum Ease;
  static constexpr Ease eases[] = {InQuad,    OutQuad,    InOutQuad,  InCubic,      OutCubic,    InOutCubic, InQuart,
                                   OutQuart,  InOutQuart, InQuint,    OutQuint,     InOutQuint,  InSine,     OutSine,
                                   InOutSine, InExpo,     OutExpo,    InOutExpo,    InCirc,      OutCirc,    InOutCirc,
                                   Linear,    Linear,     InBounce,   OutBounce,    InOutBounce, InBack,     OutBack,
                                   InOutBack, InElastic,  OutElastic, InOutElastic, Linear};
  if (legacy >= 0 && size_t(legacy) < std::size(eases)) return eases[legacy];
  LogError("there is no ease {0}", legacy);
  return Linear;
}
}  // namespace VX
