// The vocabulary of the machines, for people.
#pragma once

#include <string>
#include <vector>

namespace engine {
struct Class;
// A Markdown page with all actions of the program, one line each, by subject. Their descriptions and their places come
// from the comments in the sources below the folders, if there are any.
std::string ListActions(const std::vector<std::string>& folders);
std::vector<Class*> AllClasses();  // that are registered
}  // namespace engine
