// Collects the mistakes in the sources. Packing continues after each of them, and fails at the end.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/json.h"

namespace pack {
// "stages/harbour.glb: the mesh Floor has no positions". Any thread.
void Mistake(std::string_view file, std::string_view what, int line = 0);
bool HasMistakes(const std::string& source);  // of a file, or of any file in a folder
std::set<std::string> TakeMistakes();         // returns all of them, and clears the list

// Reads a JSON file below content/ with settings for packing. What is wrong in it is a mistake, too.
void ReadRules(const std::string& file, void* rules, const engine::Type& type);
template <class T> T ReadRules(const std::string& file) {
  T rules;
  ReadRules(file, &rules, engine::typeOf<T>);
  return rules;
}
}  // namespace pack
