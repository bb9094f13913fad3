// Fingers in a file, one deed a line, so that a run can be repeated:
//
//   0.5 down 0 -320 100    seconds of the game, finger, canvas units from the middle of the screen
//   0.6 up 0 -320 100      also: move, cancel
//   2 text りん            also: composition, key
//   3.25 back
//   mark live              from here on seconds count anew: a replay waits until the program is there too
#pragma once

#include "engine/platform/input.h"

namespace engine {
// Throw one sentence when the file cannot be used.
void OpenReplay(const std::string& path);
void OpenRecording(const std::string& path);

void StartTouches();   // of both, seconds count from now on
void ReplayFingers();  // puts in what is due in this frame
void RecordDeed(const Input::Deed& deed);
void MarkRecording(std::string_view name, double ago = 0);
}  // namespace engine
