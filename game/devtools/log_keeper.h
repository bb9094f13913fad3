// Keeps the last lines of the log for the developer menu. They are printed as before.
#pragma once

#include <string>
#include <vector>

#include "engine/log.h"
#include "game/framework/words.h"

namespace Live::LogKeeper {
struct Line {
  engine::LogLevel level;
  std::string text;
  int count = 1;  // how often it came in a row
};
void Begin();
void End();
std::vector<Line> Lines();  // the newest one last
void Clear();               // the lines, not the counts
int Warnings();
int Errors();  // failed assertions and exceptions among them
}  // namespace Live::LogKeeper
