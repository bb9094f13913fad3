#include "game/devtools/preview_timeline.h"

#include <algorithm>

#include "engine/json.h"

namespace Live {
namespace {
struct ToolKey {
  int frame = 0, keyType = 0;
  int noteType = 0;
  std::string linkedSpotlightId, interludeName, pronunciation, gazeObjectName;
  bool startNoteFlag = false, endFlag = false, isOverwriteCheekParm = false;
  int facialPresetIndex = 0, eyeLocatorAnimationIndex = 0;
  vec2 position{0};
  Json source;
  FIELDS(ToolKey, frame, keyType, noteType, linkedSpotlightId, interludeName, pronunciation, gazeObjectName,
         startNoteFlag, endFlag, isOverwriteCheekParm, facialPresetIndex, eyeLocatorAnimationIndex, position,
         Unstored(source))
};
struct ToolTrack {
  std::string trackType;
  std::vector<ToolKey> key;
  FIELDS(ToolTrack, trackType, key)
};
struct ToolTimeline {
  float bpm = 0;
  int beat1 = 0, beat2 = 0, measure = 0;
  std::vector<ToolTrack> track;
  FIELDS(ToolTimeline, bpm, beat1, beat2, measure, track)
};

// Members that the game calls differently.
struct ScoreNames {
  int NotesType = 0;
  vec2 Position{0};
  std::string EventKeyFrameID, interludeName;
  bool StarNoteFlag = false, EndFlag = false;
  FIELDS(ScoreNames, NotesType, Position, EventKeyFrameID, interludeName, StarNoteFlag, EndFlag)
};
struct FacialNames {
  int FacialPresetIndex = 0, eyeLocatorAnimationId = 0;
  bool isOverwriteCheekParam = false;
  std::string GazeObjectName;
  FIELDS(FacialNames, FacialPresetIndex, eyeLocatorAnimationId, isOverwriteCheekParam, GazeObjectName)
};
struct EventNames {
  int EventType = 0;
  FIELDS(EventNames, EventType)
};
struct LipSyncNames {
  std::string LipSyncType;
  FIELDS(LipSyncNames, LipSyncType)
};

// The members of the record, and those of the flat key behind them.
template <class Names> Json Join(const Names& names, const Json& flat) {
  std::string text = ToJson(names);
  const std::string rest = flat.Text();
  text.pop_back();
  return Json(text + (rest.find('"') == rest.npos ? "" : ",") + rest.substr(rest.find('{') + 1));
}
}  // namespace

std::optional<Pavorine::PVExportData> ToolDataConverter::ConvertReceiveJsonToPVExportData(std::string_view text,
                                                                                          int targetPosition) {
  ToolTimeline timeline;
  if (!FromJson(text, timeline, "timeline of the editor")) return {};
  Pavorine::PVExportData data{
      .bpm = timeline.bpm, .beat1 = timeline.beat1, .beat2 = timeline.beat2, .measure = timeline.measure};
  for (const ToolTrack& track : timeline.track) {
    auto& made =
        data.tracks.emplace_back(Pavorine::PVExportTrack{.type = track.trackType, .targetPosition = targetPosition});
    for (const ToolKey& key : track.key) {
      auto& exported = made.keys.emplace_back(Pavorine::PVExportKey{.frame = key.frame});
      if (track.trackType == "Score")
        exported.scoreKey = Json(ToJson(ScoreNames{key.noteType, key.position, key.linkedSpotlightId, key.interludeName,
                                                   key.startNoteFlag, key.endFlag}));
      exported.eventKey = Join(EventNames{key.keyType}, key.source);
      exported.facialKey = Join(FacialNames{key.facialPresetIndex, key.eyeLocatorAnimationIndex,
                                            key.isOverwriteCheekParm, key.gazeObjectName},
                                key.source);
      exported.lipSyncKey = Json(ToJson(LipSyncNames{key.pronunciation}));
    }
  }
  return data;
}

bool ToolDataConverter::Replace(Staging& staging, std::string_view text, int targetPosition) {
  const auto data = ConvertReceiveJsonToPVExportData(text, targetPosition);
  if (!data) return false;
  Staging fresh = DataSources::ReadStaging(ToJson(*data), "timeline of the editor", {.position = targetPosition});
  if (!fresh.events.empty()) staging.events = std::move(fresh.events);
  const auto replace = [&](auto& old, auto& keys) {
    if (keys.empty()) return;
    std::erase_if(old, [&](const auto& key) { return key.TargetPosition == targetPosition; });
    old.insert(old.end(), keys.begin(), keys.end());
  };
  replace(staging.facials, fresh.facials);
  replace(staging.lipSyncs, fresh.lipSyncs);
  DataSources::SortByTime(staging);
  return true;
}
}  // namespace Live
