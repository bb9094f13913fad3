// Distance fields. Each pixel contains its distance from the outline of a glyph, which keeps text sharp at any size.
#pragma once

#include "engine/text/face.h"

namespace engine {
// The field is `spread` pixels larger on each side than the bitmap. Its values go from 0, at `spread` pixels outside of
// the outline, to 255, at the same distance inside. With `isExact` it reproduces the bitmap when it is drawn at the
// same size; without it, outlines are smoother when it is enlarged.
Coverage MakeField(const Coverage& drawn, int spread, bool isExact);
}  // namespace engine
