// How long the last loadings took. One begins with the first request for an asset, and ends when all have their
// answers.
#pragma once

#include "engine/object.h"
#include "game/framework/words.h"

namespace Live::LoadingTimes {
void Begin(const Ref<GameObject>& tools);  // measures as long as this object exists
std::vector<std::string> Lines();          // the last four
}  // namespace Live::LoadingTimes
