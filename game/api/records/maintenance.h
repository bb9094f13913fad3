// The answer to every request while the game is being maintained.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct Messages {
  std::string ja, tw;
  FIELDS(Messages, ja, tw)
};
struct Maintenance {
  int Result = 0;
  Api::Messages Messages;
  int64_t EndTime = 0;  // Unix time; 0: unknown
  FIELDS(Maintenance, Result, Messages, EndTime)
};
}  // namespace Live::Api
