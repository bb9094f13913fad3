// The colors that code uses. Their values are in content/look/game.look.json.
#pragma once

#include "engine/look.h"

namespace Live::Look {
using engine::NamedColor;
inline constinit const NamedColor poppy("poppy"), rose("rose"), lemon("lemon"), mint("mint"), lagoon("lagoon");
inline constinit const NamedColor lines[] = {NamedColor("poppy"), NamedColor("rose"), NamedColor("lemon"),
                                             NamedColor("mint"), NamedColor("lagoon")};  // from the upper or outer one
inline constinit const NamedColor ink("ink");
// For a name on the color of one of the five: light on the dark ones.
inline engine::Color NameOn(int person) { return person >= 2 && person <= 4 ? engine::Color(ink) : engine::kWhite; }
inline constinit const NamedColor staff("staff");  // empty gauge lines
inline constinit const NamedColor pale("pale");
}  // namespace Live::Look
