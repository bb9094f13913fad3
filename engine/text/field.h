// Distance fields: how far each pixel lies from the outline of a sign. Scaled up or down they stay sharp.
#pragma once

#include "engine/text/face.h"

namespace engine {
// The field is `spread` pixels wider on each side than what it was made from. It goes from 0, so far outside, to 255,
// so far inside. An exact one gives back the very picture when it is drawn in its own size; the others have the
// smoother outlines when they are drawn larger.
Coverage MakeField(const Coverage& drawn, int spread, bool isExact);
}  // namespace engine
