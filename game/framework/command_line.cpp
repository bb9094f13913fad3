#include "game/framework/command_line.h"

namespace Live {
CommandLine::Options CommandLine::With(Options own) {
  const Options common = {
      {"moment", "SECONDS", "what timelines move stands still at this moment of their takes", &moment},
      {"language", "ja|tw", "the language of the game, only for this time", &language},
      {"quality", "0|1|2|3", "the quality of the picture; 0 is for slow machines", &quality},
      {.name = "headless", .into = &isHeadless},
      {.name = "seconds", .into = &seconds}};
  own.insert(own.end(), common.begin(), common.end());
  return own;
}
}  // namespace Live
