// The program around the world: its options, its loop, its outcome.
#pragma once

#include <functional>

#include "engine/event.h"
#include "engine/value.h"

namespace engine::Program {
// "song", "NAME", "the song to play" is asked for as Program::Option("song"). Without a value it is a mere switch; that
// of "ja|tw" is one of the two, that of "SECONDS" a number.
struct OptionHelp {
  std::string name, value, text;
};
struct Plan {
  std::string title, firstScene;
  std::vector<OptionHelp> options;   // beside those that every program has
  std::function<void()> begin = {};  // before the first scene
};
// Opens the first scene and lives until somebody ends it. Returns the exit code for main.
int Run(int argc, char** argv, const Plan& plan);

std::optional<std::string> Option(std::string_view name);  // none: it was not given; a switch reads ""
void Report(const std::string& name, const Value& value);  // adds to the line with which a run without window ends
void MarkTouches(std::string_view name, double ago = 0);   // recorded fingers count their seconds from here
void CountSeconds(double ago);                             // --seconds and --at count from here
void End(int exitCode = 0);                                // after this frame
void CancelEnd();                                          // in the same frame: the program goes on

// The machine was too slow to make every frame in time, and the world now lags behind the steady clock: what follows
// the music has to be set to it again.
extern Event<> TimeSlipped;
}  // namespace engine::Program
