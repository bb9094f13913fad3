// Records input events in a file and replays them. Each line is an event:
//
//   0.5 down 0 -320 100    seconds of game time, finger, canvas units from the middle of the screen
//   0.6 up 0 -320 100      also: move, cancel
//   2 text りん            also: composition, key
//   3 scroll 0 0 0 -1      a place, and the steps of the mouse wheel to the right and upwards
//   3.25 back
//   mark live              times restart at 0 here; a replay waits until the program has reached the same mark
#pragma once

#include "engine/platform/input.h"

namespace engine {
// Both throw an exception with one sentence if the file cannot be used.
void OpenReplay(const std::string& path);
void OpenRecording(const std::string& path);

void StartTouches();   // sets time 0 of the recording and the replay
void ReplayFingers();  // puts the events of this frame into the queue
void RecordInput(const InputEvent& event);
void MarkRecording(std::string_view name, double ago = 0);
}  // namespace engine
