// The vocabulary of the machines, for people.
#pragma once

#include <string>
#include <vector>

namespace pack {
// A Markdown page with all actions of the program, one line each, by subject. The sources and documents below the
// folders, if there are any, tell what each is for and how often it is used.
std::string ListActions(const std::vector<std::string>& folders);
}  // namespace pack
