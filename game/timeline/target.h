// Names the objects that a take moves which is in another document, by their path from the timeline: "Pier/Boat",
// "../Boat". "." is the object of the timeline itself, and "/Stage/Boat" begins with an object that has no parent.
#pragma once

#include "engine/object.h"

namespace Pavorine::PVUtil {
using namespace engine;

Ref<GameObject> GetTarget(const Ref<GameObject>& root, std::string_view path);  // none: it is missing
std::string GetPath(const Ref<GameObject>& root, const Ref<GameObject>& target);
// Makes the objects that are missing on the way, and returns them.
std::vector<Ref<GameObject>> CreateTarget(const Ref<GameObject>& root, std::string_view path);
}  // namespace Pavorine::PVUtil
