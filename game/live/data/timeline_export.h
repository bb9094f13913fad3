// Reads the files that the timeline editor exports: charts, and the staging of a dance.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/live/data/complex.h"

namespace Pavorine {
struct PVExportData;
}

namespace Live::DataSources {
inline constexpr double frameTime = 1 / 60.0;  // seconds in a frame of the editor

// Both read the text of one file; `name` is for the log. There is no chart when it cannot be played.
std::optional<Chart> ReadChart(std::string_view text, const std::string& name);
std::optional<Chart> ReadChart(const Pavorine::PVExportData& data, const std::string& name);
// What its author should know: members that no chart has, values of another type, and frames before the song.
std::vector<std::string> MistakesInChart(std::string_view text, const std::string& name);
struct StagingKind {
  int position = 0;   // formation position of the faces and mouths; 0: of each track its own
  double offset = 0;  // is added to all times
  bool isResult = false;
};
Staging ReadStaging(std::string_view text, const std::string& name, const StagingKind& kind = {});
Staging ReadStaging(const Pavorine::PVExportData& data, const StagingKind& kind = {});
// A whole live in one export, as editors make it.
Complex ReadLive(const Pavorine::PVExportData& data, const std::string& name);
Complex ReadScene();      // of the first take of the timeline in an open scene. Empty without one
Complex ReadTemporary();  // of the file that an editor writes for a trial. Empty without one
void SortByTime(Staging& staging);
// Removes the events for the skirts and arms of other dancers, by formation position.
void KeepEventsOf(const std::vector<int>& dancers, Staging& staging);
}  // namespace Live::DataSources
