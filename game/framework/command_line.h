// What the command line asks for. The program fills it in once, before the game begins, and tests change it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/program.h"

namespace Live {
struct CommandLine {
  bool isHeadless = false;  // nobody looks on or answers, and a picture may take its time
  bool isAutoplay = false;
  bool hasTools = false;
  std::string scene;     // opened by itself
  std::string song;      // played at once, by itself
  std::string story;     // "mainstory/4"
  std::string language;  // "ja" or "tw"; empty: the player's
  std::optional<int> quality;
  std::optional<double> moment;   // at which timelines stand still
  std::optional<double> seconds;  // after which the program ends

  // Whether the quality of the picture is no matter of the player's settings and of the device.
  bool HasOwnQuality() const { return quality || isHeadless; }
  // Adds the options that the game and the gallery have in common.
  using Options = std::vector<engine::Program::OptionHelp>;
  Options With(Options own);
};
inline CommandLine commandLine;
}  // namespace Live
