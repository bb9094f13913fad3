// The main loop, the command line, and the result of a run.
#pragma once

#include <functional>
#include <optional>
#include <variant>

#include "engine/event.h"
#include "engine/value.h"

namespace engine {
class Texture;
}
namespace engine::Program {
// Describes a command line option: {"song", "NAME", "the song to play", &song} puts the value into the variable `song`.
// An empty value makes it a switch, "SECONDS" must be a number, and "ja|tw" allows these two values. One that every
// program has only needs its name and a variable.
struct OptionHelp {
  std::string name, value, text;
  std::variant<std::monostate, bool*, std::string*, std::optional<int>*, std::optional<double>*> into = {};
  std::string needs = {}, excludes = {};  // another option, without or beside which this one has no effect
  std::function<std::vector<std::string>()> allowed = {};  // all valid names, if there is a list of them
};
struct Plan {
  std::string title, usage, firstScene;  // usage: the first lines of --help
  Color borderColor = kBlack;            // around the picture, if the window is much wider or higher than 16:9
  std::vector<OptionHelp> options;       // in addition to those that every program has, or in their place
  std::function<void()> begin = {};      // called before the first scene is loaded
  // Opens the first scene instead of the engine. It is called in every frame until it returns true, and the times of
  // --seconds, --at and --touches count from then.
  std::function<bool(const std::string& scene)> open = {};
};
// Runs the program from the first scene to its end. Returns the exit code for main.
int Run(int argc, char** argv, const Plan& plan);

std::vector<std::string> Scenes();                         // the names of all that come with the program
void Report(const std::string& name, const Value& value);  // a value in the JSON line that --headless prints
void MarkTouches(std::string_view name, double ago = 0);   // the times of recorded touches are relative to this moment
void CountSeconds(double ago);                             // --seconds and --at are relative to this moment
void End(int exitCode = 0);                                // ends the program after this frame
void CancelEnd();                                          // takes back End in the same frame

// The machine was too slow, and the world has skipped some time. Animations that follow the music must be synchronized
// with it again.
extern Event<> TimeSlipped;
// The program uses more memory than a phone leaves to it. Listeners free what can be loaded again.
extern Event<> MemoryIsShort;
// After some songs, 90 MB lie free between what is still used. If the program holds much, the system gets them back.
// That can take 60 ms: too long within a song.
void ReturnFreeMemory();
size_t UsedMemory();      // in bytes, without the pages of files, which the system takes back when it needs them
size_t MostUsedMemory();  // of all frames so far
std::vector<Ref<Texture>> LoadedTextures();  // without render targets
}  // namespace engine::Program
