// The names, colors and pictures of the idols, for many screens. `id` is her character id.
#pragma once

#include "engine/text.h"

namespace Live {
using namespace engine;

struct ShownIdol {
  int id = 1;  // of whom the next page tells
};

namespace Idols {
std::string NameOf(int id);              // empty if there is nobody
MessageId InstrumentOf(int id);          // a message with her instrument and her class
int HeartsOf(int id);                    // how fond she is of all the others
Color LineOf(int id);                    // she has one of the five lines
Color TintOf(int id, const char* part);  // a pale color that goes with it: "top" or "bottom" of a field, "pale"
}  // namespace Idols
}  // namespace Live
