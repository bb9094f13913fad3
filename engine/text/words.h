// Knows where words begin in Chinese and Japanese, which have no spaces between them.
#pragma once

#include <string>
#include <vector>

#include "engine/id.h"

namespace engine::Words {
// The language of most of the following texts. Its dictionary, which takes up to 70 ms, is read in the background.
void Prepare(Id language);
// For each character, whether a word begins with it. Particles and endings belong to the word before them.
std::vector<bool> FindIn(const std::u32string& text, Id language);
}  // namespace engine::Words
