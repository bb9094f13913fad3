#include "game/live/data/timeline_export.h"

#include <algorithm>
#include <span>

#include "engine/files.h"
#include "engine/format.h"
#include "engine/json.h"
#include "engine/log.h"
#include "game/live/data/event_type.h"
#include "game/timeline/export.h"
#include "game/timeline/timeline_data.h"

namespace Live::DataSources {
namespace {
struct ScoreKey {
  double ElapsedTime = 0, Duration = 0;
  int Type = 0;  // this and the id are for editors
  std::string KeyframeId;
  bool EndFlag = false, StarNoteFlag = false, autoCallFlag = false;
  Live::NotesType NotesType = NotesType::None;
  vec2 Position{0.5f};
  std::string EventKeyFrameID, interludeName, callSoundName;
  int PlayFrameCount = 0, InterludeType = 0;
  FIELDS(ScoreKey, Type, ElapsedTime, Duration, KeyframeId, EndFlag, StarNoteFlag, autoCallFlag, NotesType, Position,
         EventKeyFrameID, interludeName, callSoundName, PlayFrameCount, InterludeType)

  // Old files have only the number of a call.
  std::string Call() const {
    enum SoundType { Call_01 = 20, Call_22 = 41 };
    const bool isNumbered = interludeName.empty() && InterludeType >= Call_01 && InterludeType <= Call_22;
    return isNumbered ? Format("call_secret_{0:00}", InterludeType - Call_01 + 1) : interludeName;
  }
};
// What exports have too, for their editor or because the game computes it.
struct ExportedScoreKey : ScoreKey {
  Json GuideLines, FlickDirection, FlickJoinLines, FlickJoinSplines, FlickJoinLineIndex, RushElapsedTimes, SoundType,
      Trace, LastInterludeKeyframeId, RushCount, FeverTime, Note, KeyID, IsDual;
  FIELDS_OF(ExportedScoreKey, ScoreKey, GuideLines, FlickDirection, FlickJoinLines, FlickJoinSplines,
            FlickJoinLineIndex, RushElapsedTimes, SoundType, Trace, LastInterludeKeyframeId, RushCount, FeverTime, Note,
            KeyID, IsDual)
};
struct DanceKey {
  int Type = 0;
  double ElapsedTime = 0;
  std::string KeyframeId;
  bool EndFlag = false;
  FIELDS(DanceKey, Type, ElapsedTime, KeyframeId, EndFlag)
};
struct FacialKey : Facial {
  bool EndFlag = false;  // the key only marks the end of the previous one
  FIELDS_OF(FacialKey, Facial, EndFlag)
};
// Reads the record of a key as the type of its track. False: it has none, or a broken one.
template <class Record> bool Read(const std::optional<Json>& json, Record& record) {
  return json && FromJson(*json, record);
}

// ---- notes

// Turns the keys of a track into notes. Several keys can make one note.
class ChartWriter {
 public:
  ChartWriter(Chart& chart, const std::string& name) : chart_(chart), name_(name) {}

  void AddTrack(std::span<const Pavorine::PVExportKey> keys, double offset) {
    constexpr double longestSong = 3600;
    std::vector<ScoreKey> all;
    for (const Pavorine::PVExportKey& exported : keys) {
      ScoreKey key;
      if (!Read(exported.scoreKey, key)) continue;
      if (exported.frame > 0) key.ElapsedTime = offset + exported.frame * frameTime;
      if (key.ElapsedTime < 0 || key.ElapsedTime > longestSong) {
        LogWarning("{0}: no song has a note at {1:F2} s; it is left out", name_, key.ElapsedTime);
        continue;
      }
      // Control points of a curve may lie outside the screen.
      key.Position = {Clamp(key.Position.x, -1, 2), Clamp(key.Position.y, -1, 2)};
      all.push_back(std::move(key));
    }
    for (size_t i = 0; i < all.size(); ++i) Take(all[i], i + 1 < all.size() ? all[i + 1].NotesType : NotesType::None);
  }

  void AddDances(std::span<const Pavorine::PVExportKey> keys) {
    for (const Pavorine::PVExportKey& exported : keys)
      if (DanceKey key; Read(exported.danceKey, key))
        chart_.dances.push_back({exported.frame > 0 ? exported.frame * frameTime : key.ElapsedTime, key.EndFlag});
  }

  void Finish() {
    for (std::vector<ScoreKey>* run : {&trace_, &rush_}) EndRun(*run);
    const auto time = [](const auto& thing) { return thing.time; };
    std::ranges::stable_sort(chart_.notes, {}, time);
    std::ranges::stable_sort(chart_.calls, {}, time);
    std::ranges::stable_sort(chart_.dances, {}, time);
    CheckDanceLink();
    for (size_t i = 1; i < chart_.notes.size(); ++i)
      if (ChartNote& a = chart_.notes[i - 1], &b = chart_.notes[i]; a.time == b.time && !a.isDual)
        a.isDual = b.isDual = true;
  }

 private:
  void CheckDanceLink() {
    std::optional<double> start;
    for (const ChartDance& dance : chart_.dances) {
      if (!start) start = dance.time;
      else if (dance.isEnd) {
        for (ChartNote& note : chart_.notes) note.isFeverTime |= note.time >= *start && note.time <= dance.time;
        start.reset();
      }
    }
  }

  void Take(const ScoreKey& key, NotesType next) {
    switch (key.NotesType) {
      case NotesType::Single: Add(key); break;
      case NotesType::Long: TakeLong(key); break;
      case NotesType::Trace: TakeRun(trace_, key, next); break;
      case NotesType::Rush: TakeRun(rush_, key, next); break;
      case NotesType::Interlude:
        TakeCall(key);
        if (key.autoCallFlag) chart_.calls.push_back({key.ElapsedTime - 1.5, key.callSoundName});
        break;
      default: LogWarning("{0}: no note is made of a {1} at {2:F2} s", name_, NameOf(key.NotesType), key.ElapsedTime);
    }
  }

  // Other notes may lie between the first two keys of a trace or a rush. The further ones are neighbours.
  void TakeRun(std::vector<ScoreKey>& run, const ScoreKey& key, NotesType next) {
    run.push_back(key);
    if (run.size() > 1 && (key.EndFlag || next != key.NotesType)) EndRun(run);
  }
  void EndRun(std::vector<ScoreKey>& run) {
    if (run.empty()) return;
    if (run[0].NotesType == NotesType::Trace) AddTrace(run);
    else AddRush(run);
    run.clear();
  }

  ChartNote& Add(const ScoreKey& key) {
    const vec2 share(Clamp01(key.Position.x), Clamp01(key.Position.y));
    return chart_.notes.emplace_back(ChartNote{.type = key.NotesType,
                                               .time = key.ElapsedTime,
                                               .position = PlayArea::At(share),
                                               .isStar = key.StarNoteFlag,
                                               .eventKeyFrameID = key.EventKeyFrameID});
  }

  // The end of an audience call is a key of its own, too.
  void TakeCall(const ScoreKey& key) {
    if (key.EndFlag && openCall_ < chart_.calls.size()) chart_.calls[openCall_].endTime = key.ElapsedTime;
    openCall_ = none;
    const std::string call = key.Call();
    if (key.EndFlag || call.empty()) return;
    openCall_ = chart_.calls.size();
    chart_.calls.push_back({key.PlayFrameCount * frameTime, call});
  }

  // The start and the end of a hold are two keys, with other notes possibly between them.
  void TakeLong(const ScoreKey& key) {
    if (key.EndFlag && open_ < chart_.notes.size()) {
      ChartNote& note = chart_.notes[open_];
      note.duration = std::max(key.ElapsedTime - note.time, frameTime);
      note.type = NotesType::Long;
      open_ = none;
    } else if (!key.EndFlag) {
      open_ = chart_.notes.size();
      ChartNote& note = Add(key);
      note.duration = std::clamp(key.Duration, 0.0, 60.0);
      if (note.duration == 0) note.type = NotesType::Single;  // the end key makes it a Long
    }
  }

  void AddTrace(std::span<const ScoreKey> keys) {
    if (keys.size() < 2 || keys.size() == 3)
      return LogWarning("{0}: the trace at {1:F2} s has {2} points, and is left out", name_, keys[0].ElapsedTime,
                        keys.size());
    std::vector<vec2> points;
    for (const ScoreKey& key : keys) points.push_back(PlayArea::At(key.Position));
    ChartNote& note = Add(keys[keys.size() > 2 ? 1 : 0]);
    note.duration = std::max(keys.back().ElapsedTime - note.time, frameTime);
    note.path = Chart::BendPath(points);
    note.isFlick = keys.size() == 2 && note.duration < Chart::longestFlick;
  }

  void AddRush(std::span<const ScoreKey> keys) {
    ChartNote& note = Add(keys.front());
    note.taps = int(keys.size());
    if (keys.size() == 1) note.type = NotesType::Single;
    else note.tapInterval = std::max(keys[1].ElapsedTime - note.time, frameTime);
    if (note.taps <= Chart::maxRushCount) return;
    LogWarning("{0}: the rush at {1:F2} s has {2} taps; {3} are played", name_, note.time, note.taps,
               Chart::maxRushCount);
    note.taps = Chart::maxRushCount;
  }

  static constexpr size_t none = ~size_t(0);
  Chart& chart_;
  const std::string& name_;
  size_t open_ = none, openCall_ = none;  // indexes of the hold and of the call without an end yet
  std::vector<ScoreKey> trace_, rush_;    // the same: their keys so far
};

// ---- faces and mouths

// Sets the durations of faces and eye movements from the times between their keys.
void TimeFacials(std::vector<Facial>& facials, bool isResult) {
  Facial *movedX = nullptr, *movedY = nullptr;
  for (size_t i = 0; i < facials.size(); ++i) {
    Facial& facial = facials[i];
    const auto since = [&](const Facial& earlier) { return float(facial.ElapsedTime - earlier.ElapsedTime); };
    facial.presetDuration = i ? std::min(since(facials[i - 1]), isResult ? 0.35f : 0.3f) : 0;
    if (isResult || i == 0) continue;
    const bool movesX = facial.Enables(Facial::EyeX), movesY = facial.Enables(Facial::EyeY);
    if (movesX && movedX) movedX->eyeXMoveDuration = since(*movedX);
    if (movesY && movedY) movedY->eyeYMoveDuration = since(*movedY);
    if (movesX && facial.facialType == FacialType::Preset) movedX = &facial;
    if (movesY && facial.facialType == FacialType::Preset) movedY = &facial;
  }
}

// A mouth shape begins at the previous key and is complete at its own, so the keys move forward by one.
void TimeLipSyncs(std::vector<LipSync>& lipSyncs, bool isResult) {
  double before = 0;
  for (size_t i = 0; i < lipSyncs.size(); ++i) {
    LipSync& now = lipSyncs[i];
    const double time = now.ElapsedTime;
    now.DifferenceTime = float(i ? time - before : isResult ? time : frameTime);
    if (i) now.ElapsedTime = before;
    before = time;
  }
}

struct EventTarget {
  int clothTargetId = 0, collisionTargetId = 0, specificCharacterId = 0;
  FIELDS(EventTarget, clothTargetId, collisionTargetId, specificCharacterId)
};
bool IsMeant(const StageEvent& event, const std::vector<int>& dancers) {
  const auto target = event.As<EventTarget>();
  int position = 0;
  if (event.EventType == EventType::SkirtCloth) position = target.clothTargetId;
  else if (event.EventType == EventType::SkirtSpecific) position = target.specificCharacterId;
  else if (event.EventType >= EventType::IK && event.EventType <= EventType::SkirtCollision)
    position = target.collisionTargetId;
  else return true;
  return std::ranges::find(dancers, position) != dancers.end();
}
}  // namespace

void KeepEventsOf(const std::vector<int>& dancers, Staging& staging) {
  std::erase_if(staging.events, [&](const StageEvent& event) { return !IsMeant(event, dancers); });
}

void SortByTime(Staging& staging) {
  std::ranges::stable_sort(staging.events, {}, &StageEvent::ElapsedTime);
  std::ranges::stable_sort(staging.facials, {}, &Facial::ElapsedTime);
  std::ranges::stable_sort(staging.lipSyncs, {}, &LipSync::ElapsedTime);
}

std::optional<Chart> ReadChart(std::string_view text, const std::string& name) {
  Pavorine::PVExportData data;
  return FromJson(text, data, name) ? ReadChart(data, name) : std::nullopt;
}
std::optional<Chart> ReadChart(const Pavorine::PVExportData& data, const std::string& name) {
  Chart chart{
      .music = data.targetMusicSource, .difficulty = DifficultyType(data.difficulty), .bpm = Clamp(data.bpm, 1, 1000)};
  ChartWriter writer(chart, name);
  for (const Pavorine::PVExportTrack& track : data.tracks)
    if (track.type == "Score") writer.AddTrack(track.keys, data.scoreOffset);
    else if (track.type == "Dance") writer.AddDances(track.keys);
  writer.Finish();
  constexpr size_t mostNotes = 10000;
  if (chart.notes.empty())
    LogError("{0}: there is no note in it, which would be a key with a scoreKey in a track of the type Score", name);
  else if (chart.notes.size() > mostNotes) LogError("{0}: nobody can play {1} notes", name, chart.notes.size());
  else return chart;
  return {};
}

Mistakes MistakesInChart(std::string_view text, const std::string& name) {
  Mistakes mistakes;
  Pavorine::PVExportData data;
  ReadDocument(Json(text, name, &mistakes), &data, typeOf<Pavorine::PVExportData>, mistakes);
  const auto check = [&](const std::optional<Json>& json, auto record, int frame) {
    if (!json) return;
    ReadDocument(*json, &record, typeOf<decltype(record)>, mistakes);
    if (frame < 0) mistakes.push_back(json->Place() + "no song has a frame " + std::to_string(frame));
  };
  for (const Pavorine::PVExportTrack& track : data.tracks)
    for (const Pavorine::PVExportKey& key : track.keys) {
      check(key.scoreKey, ExportedScoreKey(), key.frame);
      check(key.danceKey, DanceKey(), key.frame);
    }
  return mistakes;
}

Staging ReadStaging(std::string_view text, const std::string& name, const StagingKind& kind) {
  Pavorine::PVExportData data;
  return FromJson(text, data, name) ? ReadStaging(data, kind) : Staging();
}
Staging ReadStaging(const Pavorine::PVExportData& data, const StagingKind& kind) {
  Staging staging;
  const auto take = [&](auto& into, auto key, int frame, double atFirstFrame, int position = 0) {
    if (frame > 0) key.ElapsedTime = frame * frameTime;
    else if (!kind.isResult && atFirstFrame) key.ElapsedTime = atFirstFrame;
    key.ElapsedTime += kind.offset;
    if constexpr (requires { key.TargetPosition; })
      if (const int its = kind.position ? kind.position : position) key.TargetPosition = its;
    into.push_back(std::move(key));
  };
  for (const Pavorine::PVExportTrack& track : data.tracks) {
    const size_t before = staging.facials.size();
    for (const Pavorine::PVExportKey& key : track.keys) {
      StageEvent event;
      LipSync mouth;
      FacialKey face;
      if ((track.type == "LiveEvent" || track.type == "Event") && Read(key.eventKey, event))
        take(staging.events, std::move(event), key.frame, 0);
      if ((track.type == "LipSync" || track.type == "Lipsync") && Read(key.lipSyncKey, mouth))
        take(staging.lipSyncs, std::move(mouth), key.frame, 0, track.targetPosition);
      if (track.type != "Facial" || key.frame < 0 || !Read(key.facialKey, face)) continue;
      const bool isEnd = face.EndFlag;
      take(staging.facials, std::move(face), key.frame, 0.016, track.targetPosition);
      if (!isEnd) continue;
      const double end = staging.facials.back().ElapsedTime;
      staging.facials.pop_back();
      if (staging.facials.size() == before) continue;
      Facial& ended = staging.facials.back();
      ended.LineOfSightFixedTime = float(end - ended.ElapsedTime);
    }
  }
  SortByTime(staging);
  TimeFacials(staging.facials, kind.isResult);
  std::erase_if(staging.facials, [](const Facial& key) { return key.facialType == FacialType::None; });
  TimeLipSyncs(staging.lipSyncs, kind.isResult);
  return staging;
}

Complex ReadLive(const Pavorine::PVExportData& all, const std::string& name) {
  Complex live;
  if (const auto chart = ReadChart(all, name)) live.chart = *chart;
  // The times of a face depend on those before it, so each dancer is read by herself.
  for (int position = 0; position <= 5; ++position) {
    Pavorine::PVExportData its = all;
    std::erase_if(its.tracks, [&](const auto& track) { return track.targetPosition != position; });
    Staging staging = ReadStaging(its);
    std::ranges::move(staging.events, std::back_inserter(live.song.events));
    std::ranges::move(staging.facials, std::back_inserter(live.song.facials));
    std::ranges::move(staging.lipSyncs, std::back_inserter(live.song.lipSyncs));
  }
  SortByTime(live.song);
  return live;
}
Complex ReadScene() {
  const Ref<Pavorine::TimelineData> timeline = Pavorine::TimelineData::Global();
  const Ref<Pavorine::PVTakeData> take = timeline ? timeline->GetCurrentTake() : nullptr;
  return take ? ReadLive(Export(*take), take->Object()->name) : Complex();
}
Complex ReadTemporary() {
  using namespace Pavorine::PavorineConst;
  const std::string path = Files::BuiltIn(std::string(DefaultTemporarySavePath) + DefaultTemporaryFileName);
  Pavorine::PVExportData data;
  const auto text = Files::Exists(path) ? Files::Read(path) : std::nullopt;
  if (!text) LogWarning("there is no file {0}", path);
  return text && FromJson(*text, data, path) ? ReadLive(data, path) : Complex();
}
}  // namespace Live::DataSources
