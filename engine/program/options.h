// What the command line asks of the program.
#pragma once

#include "engine/program.h"

namespace engine {
struct Capture {
  std::string file;     // saves a picture here; empty: prints the tree of objects
  bool isFilm = false;  // saves all pictures from then on
  double at = -1;       // in seconds of game time; -1: at the end of the program
};

struct ProgramOptions {
  bool isHeadless = false, drawsAll = false;
  std::string scene, touches, record, sound;
  int width = 1280, height = 720;
  double seconds = -1;  // -1: no limit
  std::vector<Capture> captures;
  std::vector<std::pair<std::string, std::string>> given;  // all options with their values

  // False: the user asked for help, which was printed. Throws an exception with one sentence for invalid arguments.
  bool Read(int argc, const char* const* argv, const std::vector<Program::OptionHelp>& more,
            std::string_view usage = {});
};
}  // namespace engine
