// Counts the time and the draw calls of frames. The world and the drawing code write here.
#pragma once

#include "engine/developer.h"

namespace engine {
extern Costs costs;
}
