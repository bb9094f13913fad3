#include "game/live/data/data_sources.h"

#include <algorithm>

#include "engine/files.h"
#include "engine/format.h"
#include "engine/job.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live::DataSources {
// ---- the texts

namespace {
using Texts = std::unordered_map<std::string, std::string>;  // indexed by asset key

constexpr double frameTime = 1 / 60.0;

std::string TextOnDevice(const std::string& key) {
  constexpr std::string_view score = "common/score/";
  if (!key.starts_with("common/")) return Files::Read(key).value_or("");  // the path of a chart file
  const std::string name = key.substr(0, key.rfind('.'));
  const Ref<TextFile> file =
      BuiltIn<TextFile>(name.starts_with(score) ? "charts/" + name.substr(score.size()) : "concerts/" + name);
  return file ? file->text : "";
}

// Reads the existing files. Those of the server come before the built-in ones.
void ReadTexts(const std::vector<std::string>& keys, Ref<Thing> asking,
               std::function<void(std::shared_ptr<const Texts>)> done) {
  const auto texts = std::make_shared<Texts>();
  const auto open = std::make_shared<size_t>(keys.size() + 1);
  const auto close = [=, done = std::move(done)] {
    if (--*open == 0) done(texts);
  };
  const Ref<VX::VX_ResourceManager> resources = VX::VX_ResourceManager::Instance();
  for (const std::string& key : keys) {
    const auto take = [=](const std::string& path) {
      auto text = path.empty() ? std::nullopt : ResourceManagerLogic::GetTextFileStr(path);
      if (!text) text = TextOnDevice(key);
      if (!text->empty()) (*texts)[key] = std::move(*text);
      close();
    };
    if (resources->Logic() && resources->ExistAssetOnServer(key)) resources->Download(key, asking, take);
    else take("");
  }
  close();
}

// ---- what stands in them

struct ScoreKey {
  double ElapsedTime = 0;
  bool EndFlag = false, StarNoteFlag = false, autoCallFlag = false;
  Live::NotesType NotesType = NotesType::None;
  vec2 Position{0.5f};
  std::string EventKeyFrameID, interludeName, callSoundName;
  int PlayFrameCount = 0;
  FIELDS(ScoreKey, ElapsedTime, EndFlag, StarNoteFlag, autoCallFlag, NotesType, Position, EventKeyFrameID,
         interludeName, callSoundName, PlayFrameCount)
};
struct FacialKey : Facial {
  bool EndFlag = false;  // the key only marks the end of the previous one
  FIELDS_OF(FacialKey, Facial, EndFlag)
};
struct PVExportKey {
  int frame = 0;
  std::optional<ScoreKey> scoreKey;
  std::optional<StageEvent> eventKey;
  std::optional<FacialKey> facialKey;
  std::optional<LipSync> lipSyncKey;
  FIELDS(PVExportKey, frame, scoreKey, eventKey, facialKey, lipSyncKey)
};
struct PVExportTrack {
  std::string type;
  std::vector<PVExportKey> keys;
  FIELDS(PVExportTrack, type, keys)
};
struct PVExportData {
  std::string targetMusicSource;
  DifficultyType difficulty = DifficultyType::NONE;
  float bpm = 120;
  double scoreOffset = 0;
  std::vector<PVExportTrack> tracks;
  FIELDS(PVExportData, targetMusicSource, difficulty, bpm, scoreOffset, tracks)
};

// ---- notes

// Turns the keys of a track into notes. Several keys can make one note.
class ChartWriter {
 public:
  ChartWriter(Chart& chart, const std::string& name) : chart_(chart), name_(name) {}

  void AddTrack(std::span<const PVExportKey> keys, double offset) {
    constexpr double longestSong = 3600;
    std::vector<ScoreKey> all;
    for (const PVExportKey& exported : keys) {
      if (!exported.scoreKey) continue;
      ScoreKey key = *exported.scoreKey;
      if (exported.frame > 0) key.ElapsedTime = offset + exported.frame * frameTime;
      if (key.ElapsedTime < 0 || key.ElapsedTime > longestSong) {
        LogWarning("{0}: no song has a note at {1:F2} s; it is left out", name_, key.ElapsedTime);
        continue;
      }
      // Control points of a curve may lie outside the screen.
      key.Position = {Clamp(key.Position.x, -1, 2), Clamp(key.Position.y, -1, 2)};
      all.push_back(std::move(key));
    }
    for (std::span<const ScoreKey> rest = all; !rest.empty();) rest = rest.subspan(Take(rest));
  }

  void Finish() {
    const auto time = [](const auto& thing) { return thing.time; };
    std::ranges::stable_sort(chart_.notes, {}, time);
    std::ranges::stable_sort(chart_.calls, {}, time);
    for (size_t i = 1; i < chart_.notes.size(); ++i)
      if (ChartNote& a = chart_.notes[i - 1], &b = chart_.notes[i]; a.time == b.time && !a.isDual)
        a.isDual = b.isDual = true;
  }

 private:
  // Makes one note of the first keys, and returns how many it has used.
  size_t Take(std::span<const ScoreKey> keys) {
    const ScoreKey& key = keys.front();
    switch (key.NotesType) {
      case NotesType::Single: Add(key); return 1;
      case NotesType::Long: TakeLong(key); return 1;
      case NotesType::Trace:
      case NotesType::Rush: {
        size_t count = 1;
        while (!keys[count - 1].EndFlag && count < keys.size() && keys[count].NotesType == key.NotesType) ++count;
        if (key.NotesType == NotesType::Trace) AddTrace(keys.first(count));
        else AddRush(keys.first(count));
        return count;
      }
      case NotesType::Interlude:
        if (!key.EndFlag && !key.interludeName.empty())
          chart_.calls.push_back({key.PlayFrameCount * frameTime, key.interludeName});
        if (key.EndFlag && !chart_.calls.empty()) chart_.calls.back().endTime = key.ElapsedTime;
        if (key.autoCallFlag) chart_.calls.push_back({key.ElapsedTime - 1.5, key.callSoundName});
        return 1;
      default: LogWarning("{0}: no note is made of a {1} at {2:F2} s", name_, NameOf(key.NotesType), key.ElapsedTime);
    }
    return 1;
  }

  ChartNote& Add(const ScoreKey& key) {
    const vec2 share(Clamp01(key.Position.x), Clamp01(key.Position.y));
    return chart_.notes.emplace_back(ChartNote{.type = key.NotesType,
                                               .time = key.ElapsedTime,
                                               .position = PlayArea::At(share),
                                               .isStar = key.StarNoteFlag,
                                               .eventKeyFrameID = key.EventKeyFrameID});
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
      Add(key).type = NotesType::Single;  // the end key makes it a Long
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
  size_t open_ = none;  // index of the hold without an end yet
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

template <class Key> void Append(std::vector<Key>& into, std::vector<Key>& from) {
  into.insert(into.end(), std::move_iterator(from.begin()), std::move_iterator(from.end()));
}
void Append(Staging& into, Staging from) {
  Append(into.events, from.events);
  Append(into.facials, from.facials);
  Append(into.lipSyncs, from.lipSyncs);
}
void Sort(Staging& staging) {
  std::ranges::stable_sort(staging.events, {}, &StageEvent::ElapsedTime);
  std::ranges::stable_sort(staging.facials, {}, &Facial::ElapsedTime);
  std::ranges::stable_sort(staging.lipSyncs, {}, &LipSync::ElapsedTime);
}
}  // namespace

std::optional<Chart> ReadChart(std::string_view text, const std::string& name) {
  PVExportData data;
  if (!FromJson(text, data, name)) return {};
  Chart chart{.music = data.targetMusicSource, .difficulty = data.difficulty, .bpm = Clamp(data.bpm, 1, 1000)};
  ChartWriter writer(chart, name);
  for (const PVExportTrack& track : data.tracks)
    if (track.type == "Score") writer.AddTrack(track.keys, data.scoreOffset);
  writer.Finish();
  constexpr size_t mostNotes = 10000;
  if (chart.notes.empty()) LogError("{0}: there is no note in it", name);
  else if (chart.notes.size() > mostNotes) LogError("{0}: nobody can play {1} notes", name, chart.notes.size());
  else return chart;
  return {};
}

Staging ReadStaging(std::string_view text, const std::string& name, const StagingKind& kind) {
  PVExportData data;
  Staging staging;
  if (!FromJson(text, data, name)) return staging;
  const auto take = [&](auto& into, auto& key, int frame, double atFirstFrame) {
    if (!key) return;
    if (frame > 0) key->ElapsedTime = frame * frameTime;
    else if (!kind.isResult && atFirstFrame) key->ElapsedTime = atFirstFrame;
    key->ElapsedTime += kind.offset;
    if constexpr (requires { key->TargetPosition; }) key->TargetPosition = kind.position;
    into.push_back(std::move(*key));
  };
  for (PVExportTrack& track : data.tracks)
    for (PVExportKey& key : track.keys) {
      if (track.type == "LiveEvent" || track.type == "Event") take(staging.events, key.eventKey, key.frame, 0);
      if (track.type == "LipSync" || track.type == "Lipsync") take(staging.lipSyncs, key.lipSyncKey, key.frame, 0);
      if (track.type == "Facial" && key.frame >= 0 && key.facialKey && !key.facialKey->EndFlag)
        take(staging.facials, key.facialKey, key.frame, 0.016);
    }
  Sort(staging);
  TimeFacials(staging.facials, kind.isResult);
  TimeLipSyncs(staging.lipSyncs, kind.isResult);
  return staging;
}

// ---- all files of a live

namespace {
std::string Name(std::string_view pattern, int a = 0, int b = 0, int c = 0) {
  return Format("common/{0}.json", Format(pattern, a, b, c));
}

// The asset key of a staging file, and how to read it.
struct StagingFile {
  std::string key;
  StagingKind kind = {};
};
using StagingFiles = std::vector<StagingFile>;

// Adds the facial and the lip-sync file of each position. The patterns take the dance's number and the position.
void AddPlaces(StagingFiles& files, std::string_view face, std::string_view mouth, int number) {
  for (int position = 1; position <= 5; ++position)
    for (const std::string_view pattern : {face, mouth})
      files.push_back({Name(pattern, number, position), {.position = position}});
}

Staging Gather(const Texts& texts, StagingFiles files, double offset = 0) {
  Staging all;
  for (StagingFile& file : files) {
    file.kind.offset += offset;
    if (const auto text = texts.find(file.key); text != texts.end())
      Append(all, ReadStaging(text->second, file.key, file.kind));
  }
  Sort(all);
  return all;
}

void LoadStaging(StagingFiles files, Ref<Thing> asking, std::function<void(std::shared_ptr<const Staging>)> done) {
  std::vector<std::string> keys;
  for (const StagingFile& file : files) keys.push_back(file.key);
  ReadTexts(keys, asking, [=](std::shared_ptr<const Texts> texts) {
    InBackground(
        asking, [=] { return std::make_shared<const Staging>(Gather(*texts, files)); }, done);
  });
}

struct ComplexFiles {
  int danceId = 0;
  std::string chart;
  StagingFiles song, appeal;
  std::array<StagingFiles, Complex::missMotionNumber> miss;

  explicit ComplexFiles(const LiveFiles& files) : danceId(files.danceId) {
    const std::string& name = files.scoreName;
    if (!name.empty()) chart = name.ends_with(".json") ? name : Name("score/" + name);
    const int dance = files.danceId;
    if (!dance) return;
    constexpr int withAttributes = 4;  // this dance has one event file for each attribute
    song.push_back({dance == withAttributes ? Name("event/event{0:000}_{1:00}", dance, files.attribute)
                                            : Name("event/event{0:000}", dance)});
    AddPlaces(song, "facial/facial_dance{0:000}_{1}", "lipsync/lipsync_dance{0:000}_{1}", dance);
    appeal.push_back({Name("event/appeal/appeal_event{0:000}", dance)});
    AddPlaces(appeal, "facial/appeal/appeal_facial_dance{0:000}_{1}", "lipsync/appeal/appeal_lipsync_dance{0:000}_{1}",
              dance);
    for (int i = 0; i < Complex::missMotionNumber; ++i) {
      const StagingKind face{.position = 1,
                             .offset = frameTime};  // the score engine sets the position when the slip starts
      miss[size_t(i)] = {{Name("event/miss/miss_event{0:00}", i + 1)},
                         {Name("facial/miss/miss_facial{0:00}", i + 1), face},
                         {Name("lipsync/miss/miss_lipsync{0:00}", i + 1), face}};
    }
  }

  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    if (!chart.empty()) keys.push_back(chart);
    const auto add = [&](const StagingFiles& files) {
      for (const StagingFile& file : files) keys.push_back(file.key);
    };
    add(song);
    add(appeal);
    for (const StagingFiles& files : miss) add(files);
    return keys;
  }

  std::shared_ptr<const Complex> Compile(const Texts& texts) const {
    const auto complex = std::make_shared<Complex>();
    complex->danceId = danceId;
    if (!chart.empty()) {
      const auto text = texts.find(chart);
      if (text == texts.end()) LogError("there is no chart {0}", chart);
      auto notes = text == texts.end() ? std::nullopt : ReadChart(text->second, chart);
      if (!notes) return nullptr;
      complex->chart = std::move(*notes);
    }
    complex->song = Gather(texts, song);
    double appealStart = 0;
    for (const StageEvent& event : complex->song.events)
      if (event.EventType == EventType::Appeal && !event.As<AppealEvent>().appealMode) appealStart = event.ElapsedTime;
    complex->appeal = Gather(texts, appeal, appealStart);
    for (size_t i = 0; i < miss.size(); ++i) complex->miss[i] = Gather(texts, miss[i]);
    const auto isLyric = [](const StageEvent& event) { return event.EventType == EventType::SongWords; };
    std::ranges::copy_if(complex->song.events, std::back_inserter(complex->lyrics), isLyric);
    for (Staging* staging : {&complex->song, &complex->appeal}) std::erase_if(staging->events, isLyric);
    return complex;
  }
};
}  // namespace

void LoadComplex(const LiveFiles& files, Ref<Thing> asking, std::function<void(std::shared_ptr<const Complex>)> done) {
  const ComplexFiles all(files);
  ReadTexts(all.Keys(), asking, [=](std::shared_ptr<const Texts> texts) {
    InBackground(
        asking, [=] { return all.Compile(*texts); }, done);
  });
}

std::shared_ptr<const Complex> LoadBuiltInComplex(const LiveFiles& files) {
  const ComplexFiles all(files);
  Texts texts;
  for (const std::string& key : all.Keys())
    if (std::string text = TextOnDevice(key); !text.empty()) texts[key] = std::move(text);
  return all.Compile(texts);
}

std::vector<std::string> MissingFiles(const LiveFiles& files) {
  const auto resources = VX::VX_ResourceManager::Instance();
  std::vector<std::string> keys = ComplexFiles(files).Keys();
  std::erase_if(keys, [&](const std::string& key) {
    return !resources->Logic() || !resources->ExistAssetOnServer(key) || resources->ExistsAsset(key) ||
           !TextOnDevice(key).empty();
  });
  return keys;
}

void LoadResult(const ResultFiles& files, Ref<Thing> asking, std::function<void(std::shared_ptr<const Staging>)> done) {
  constexpr int centre = 3, glad = 1;
  const auto [type, front, back] = files;
  const auto kind = [](int position) { return StagingKind{position, frameTime, true}; };
  StagingFiles all{{Name("event/result/result_{0}_front_event_{1:00}", type, front), {.offset = frameTime}},
                   {Name("facial/result/result_{0}_front_facial_{1:00}", type, front), kind(centre)},
                   {Name("lipsync/result/result_{0}_front_lipsync_{1:00}", type, front), kind(centre)}};
  if (type == glad)
    for (const int position : {1, 2, 4, 5}) {
      all.push_back({Name("facial/result/result_1_back{0:00}_facial_{1:00}", position, back), kind(position)});
      all.push_back({Name("lipsync/result/result_1_back{0:00}_lipsync_{1:00}", position, front), kind(position)});
    }
  LoadStaging(std::move(all), asking, std::move(done));
}

void LoadGameOver(Ref<Thing> asking, std::function<void(std::shared_ptr<const Staging>)> done) {
  StagingFiles all;
  AddPlaces(all, "facial/facial_fail{0:000}_{1:000}", "lipsync/lipsync_fail{0:000}_{1:000}", 1);
  LoadStaging(std::move(all), asking, std::move(done));
}
}  // namespace Live::DataSources
