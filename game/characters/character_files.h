// The names of the files that make a character. The wanted file comes first in a list; the others stand in for it when
// it is missing.
#pragma once

#include "game/characters/character_tables.h"

namespace Live::CharacterFiles {
inline constexpr const char* kModels = "resource3d/models/default/characters/";
inline constexpr const char* kTextures = "resource3d/textures/default/bodies/";
inline constexpr const char* kFaces = "resource3d/motions/facial/";

std::vector<std::string> Heads(int character);
std::vector<std::string> Bodies(int character, int costume, std::string_view bodyType);
std::vector<std::string> FacialMotions(int character);
std::string FirstThere(const char* folder, const std::vector<std::string>& names);  // the first one if there is none

// The texture for the colour of her skin, or else the first that there is for the costume. It is meant for the body of
// that name, which she has from then on. Empty when there is none at all.
std::string Texture(int costume, std::string& bodyType, std::string& skinColor);

// The asset keys of all that she may need in a dance, in this slot: also of each microphone.
std::vector<std::string> Keys(const CharacterTables& tables, int character, int costume, int danceId, int attribute,
                              int slot);
}  // namespace Live::CharacterFiles
