// How long people read.
#pragma once

#include "engine/text.h"

namespace Live {
// Seconds for all characters that a text shows. Japanese needs more of them than Chinese, but each takes less time, so
// one number serves both.
inline float SecondsToRead(const engine::Text& text) { return 0.12f * float(text.Count()); }
}  // namespace Live
