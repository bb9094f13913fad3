// Simple shapes for trials: a triangle that covers the whole view, for shaders that leave out the camera, and a circle
// for Pen::Ribbon.
#pragma once

#include "engine/renderer.h"
#include "game/framework/words.h"

namespace Live::FillMesh {
Ref<Mesh> Data();  // the same for everybody
std::vector<vec2> SetCircleSettings(vec2 middle, float radius);
}  // namespace Live::FillMesh
