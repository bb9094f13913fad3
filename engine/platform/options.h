#pragma once

#include "engine/program.h"

namespace engine {
struct Look {
  std::string file;  // of the picture; none: the tree of objects is printed
  double at = -1;    // seconds of the game; -1: at the end
};

struct ProgramOptions {
  bool isHeadless = false;
  std::string scene, touches, record;
  int width = 1280, height = 720;
  double seconds = -1;  // -1: until somebody ends it
  std::vector<Look> looks;
  std::vector<std::pair<std::string, std::string>> given;  // all, by name

  // False: only help was asked for, and has been printed. Throws one sentence when something makes no sense.
  bool Read(int argc, const char* const* argv, const std::vector<Program::OptionHelp>& more);
};
}  // namespace engine
