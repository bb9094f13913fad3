// Fits pictures that are made for 16 : 9 to the screen. Angles are vertical fields of view in degrees.
#pragma once

#include <span>

#include "engine/maths.h"

namespace Live::CameraFov {
using namespace engine;

// Shows as much from left to right as on a screen of 16 : 9.
float FitToScreen(float fieldOfView, vec2 screen);

// Widens the angle as far as these heads need, so that none is cut off above or below. The points are their centers as
// the camera sees them, which looks along -z. Heads behind the camera don't count.
inline constexpr float kHeadRadius = 0.16f;
float FitHeads(float fieldOfView, std::span<const vec3> heads);
}  // namespace Live::CameraFov
