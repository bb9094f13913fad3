// The vocabulary of the machines, for people.
#pragma once

#include <string>
#include <vector>

namespace engine {
struct Class;
// A Markdown page with all actions of the program and their parameters, by the file in which they stand.
std::string ListActions();
std::vector<Class*> AllClasses();  // that are registered
}  // namespace engine
