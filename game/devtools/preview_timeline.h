// Reads the timelines that the editor sends while somebody works on them. Their keys have one flat record for all kinds
// of tracks, unlike those of exported files.
#pragma once

#include "game/live/data/timeline_export.h"
#include "game/timeline/export.h"

namespace Live::ToolDataConverter {
// Faces and mouths belong to the dancer at this formation position. Nothing when the text cannot be read.
std::optional<Pavorine::PVExportData> ConvertReceiveJsonToPVExportData(std::string_view text, int targetPosition);
// Puts the timeline in the place of what the song or the result has: all events, and the face and the mouth of this
// dancer. With a chart also its notes. What the timeline has no track for stays, and a track without keys means none.
// False: it cannot be read.
bool Replace(Staging& staging, std::string_view text, const DataSources::StagingKind& kind, Chart* chart = nullptr);
}  // namespace Live::ToolDataConverter
