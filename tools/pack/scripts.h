// Checks the scripts of stories.
#pragma once

#include "tools/pack/served.h"

namespace pack {
// Reports unknown commands, persons, faces, pictures, texts, sounds and voices, with file and line.
void CheckScripts(const Served& served);
}  // namespace pack
