/*
 * Works out which files a live, a result or a game over needs, reads them and builds their
 * staging. ComplexFiles lists the keys for a live; ReadTexts collects the texts that exist, and
 * Compile or Gather turns them into data, in the background except for built-in files. The listing
 * of keys uses the same lists as the loading, so both name the same files.
 */
#include "game/live/data/data_sources.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "engine/files.h"
#include "engine/format.h"
#include "engine/job.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/live/data/event_type.h"
#include "game/live/data/timeline_export.h"
#include "game/resources/loading/whole_files.h"

namespace Live::DataSources {
namespace {
using Texts = std::unordered_map<std::string, std::string>;  // indexed by asset key

Ref<VX::VX_ResourceManager> Resources() { return VX::VX_ResourceManager::Instance(); }
bool IsChartFile(const std::string& key) { return !key.starts_with("common/"); }  // then it is a path

// Reads the existing files.
void ReadTexts(const std::vector<std::string>& keys, Ref<Thing> owner,
               std::function<void(std::shared_ptr<const Texts>)> done) {
  const auto texts = std::make_shared<Texts>();
  // One more than the keys, for the close after the loop. Without it, files that answer at once
  // could call done before the others are asked for, and an empty list would never call it.
  const auto open = std::make_shared<size_t>(keys.size() + 1);
  const auto close = [=, done = std::move(done)] {
    if (--*open == 0) done(texts);
  };
  for (const std::string& key : keys) {
    const auto take = [=](std::optional<std::string> text) {
      // An empty text counts as a missing file.
      if (text && !text->empty()) (*texts)[key] = std::move(*text);
      close();
    };
    if (IsChartFile(key)) take(Files::Read(key));
    else if (Resources()->Exists(key)) VX::WholeFiles::LoadBytesAsset(VX::VX_ResObject(key), owner, take);
    else take({});
  }
  close();
}

// ---- all files of a live

template <class Key> void Append(std::vector<Key>& into, std::vector<Key>& from) {
  // The elements are moved out, so the source is not to be read afterwards.
  into.insert(into.end(), std::move_iterator(from.begin()), std::move_iterator(from.end()));
}
void Append(Staging& into, Staging from) {
  Append(into.events, from.events);
  Append(into.facials, from.facials);
  Append(into.lipSyncs, from.lipSyncs);
}

// The pattern is filled first and then wrapped: "event/miss/miss_event{0:00}" with 3 gives
// common/event/miss/miss_event03.json.
std::string Name(std::string_view pattern, int a = 0, int b = 0, int c = 0) {
  return Format("common/{0}.json", Format(pattern, a, b, c));
}

// The asset key of a staging file, and how to read it.
struct StagingFile {
  std::string key;
  StagingKind kind = {};
  std::vector<int> wearers = {};  // events of other dancers are left out
};
using StagingFiles = std::vector<StagingFile>;

// Adds the facial and the lip-sync file of each position. The patterns take the dance's number and the position.
void AddPlaces(StagingFiles& files, std::string_view face, std::string_view mouth, int number) {
  for (int position = 1; position <= 5; ++position)
    for (const std::string_view pattern : {face, mouth})
      files.push_back({Name(pattern, number, position), {.position = position}});
}

// The files come by value, since the offset is added to each one's own. A missing file leaves a
// gap and the rest is still gathered. Only files without wearers are warned about; costume files
// may be absent.
Staging Gather(const Texts& texts, StagingFiles files, double offset = 0) {
  Staging all;
  for (StagingFile& file : files) {
    file.kind.offset += offset;
    const auto text = texts.find(file.key);
    if (text == texts.end() && file.wearers.empty()) LogWarning("there is no {0}", file.key);
    if (text == texts.end()) continue;
    Staging staging = ReadStaging(text->second, file.key, file.kind);
    // This must come before the append, while the events of this one file are still apart.
    if (!file.wearers.empty()) KeepEventsOf(file.wearers, staging);
    Append(all, std::move(staging));
  }
  // Files are appended one after another, so their times are mixed only here.
  SortByTime(all);
  return all;
}

void LoadStaging(StagingFiles files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
  std::vector<std::string> keys;
  for (const StagingFile& file : files) keys.push_back(file.key);
  // The lambdas hold copies of the file list and share the texts, so both outlast this call.
  ReadTexts(keys, owner, [=](std::shared_ptr<const Texts> texts) {
    InBackground(
        owner, [=] { return std::make_shared<const Staging>(Gather(*texts, files)); }, done);
  });
}

struct ComplexFiles {
  int danceId = 0, attribute = 1;
  std::string chart;
  StagingFiles song, appeal;
  std::array<StagingFiles, Complex::missMotionNumber> miss;

  explicit ComplexFiles(const LiveFiles& files) : danceId(files.danceId), attribute(files.attribute) {
    const std::string& name = files.scoreName;
    // A name that ends with .json is taken as a path to a chart; another one becomes a key under
    // common/score/.
    if (!name.empty()) chart = name.ends_with(".json") ? name : Name("score/" + name);
    const int dance = files.danceId;
    // Without a dance there is only the chart, and all staging lists stay empty.
    if (!dance) return;
    constexpr int withAttributes = 4;  // this dance has one event file for each attribute
    // Dance 4 with attribute 2 gives 004_02, dance 12 just 012.
    const std::string number =
        dance == withAttributes ? Format("{0:000}_{1:00}", dance, files.attribute) : Format("{0:000}", dance);
    for (const Worn& worn : files.worn) AddWorn(worn, number);
    // When costumes are given, only their event files are listed; those of the dance itself are
    // left out.
    if (!files.worn.empty()) return;
    song.push_back({Format("common/event/event{0}.json", number)});
    AddPlaces(song, "facial/facial_dance{0:000}_{1}", "lipsync/lipsync_dance{0:000}_{1}", dance);
    appeal.push_back({Name("event/appeal/appeal_event{0:000}", dance)});
    AddPlaces(appeal, "facial/appeal/appeal_facial_dance{0:000}_{1}", "lipsync/appeal/appeal_lipsync_dance{0:000}_{1}",
              dance);
    for (int i = 0; i < Complex::missMotionNumber; ++i) {
      // The score engine sets the position when the slip starts.
      const StagingKind face{.position = 1, .offset = frameTime};
      // File numbers start at 1, the array at 0: miss[0] has miss_event01 with its face and mouth.
      miss[size_t(i)] = {{Name("event/miss/miss_event{0:00}", i + 1)},
                         {Name("facial/miss/miss_facial{0:00}", i + 1), face},
                         {Name("lipsync/miss/miss_lipsync{0:00}", i + 1), face}};
    }
  }

  // The costume's name fills the first gap of each pattern, and the number of the dance or of the
  // slip fills the second. Its positions go along as wearers, so Gather keeps only their events.
  void AddWorn(const Worn& worn, const std::string& dance) {
    const auto add = [&](StagingFiles& files, std::string_view pattern, const std::string& which) {
      files.push_back({.key = Format(pattern, worn.name, which), .wearers = worn.positions});
    };
    add(song, "common/event/cloth/cloth_event_{0}_{1}.json", dance);
    add(appeal, "common/event/cloth/appeal/cloth_appeal_event_{0}_{1}.json", dance);
    for (int i = 0; i < Complex::missMotionNumber; ++i)
      add(miss[size_t(i)], "common/event/cloth/miss/cloth_miss_event_{0}_{1}.json", Format("{0:00}", i + 1));
  }

  // Has to go through every list that Compile reads, or Gather would miss texts that were never
  // asked for.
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

  // A chart that the player has written by hand may have mistakes like any document.
  void CheckOwnChart(const Texts& texts) const {
    if (const auto text = texts.find(chart); text != texts.end() && IsChartFile(chart))
      for (const std::string& mistake : MistakesInChart(text->second, chart)) LogError("{0}", mistake);
  }
  // Null means that a chart was named but is missing or cannot be read. Missing staging files do
  // not stop a live.
  std::shared_ptr<const Complex> Compile(const Texts& texts) const {
    const auto complex = std::make_shared<Complex>();
    complex->danceId = danceId;
    complex->attribute = attribute;
    if (!chart.empty()) {
      const auto text = texts.find(chart);
      if (text == texts.end()) LogError("there is no chart {0}", chart);
      auto notes = text == texts.end() ? std::nullopt : ReadChart(text->second, chart);
      if (!notes) return nullptr;
      complex->chart = std::move(*notes);
    }
    complex->song = Gather(texts, song);
    // The song has to be gathered first, because one of its events tells when the appeal starts.
    // If several fit, the last one counts; if none does, the offset stays 0. With a start at 40
    // seconds, each appeal file gets 40 added to its offset.
    double appealStart = 0;
    for (const StageEvent& event : complex->song.events)
      if (event.EventType == EventType::Appeal && !event.As<AppealEvent>().appealMode) appealStart = event.ElapsedTime;
    complex->appeal = Gather(texts, appeal, appealStart);
    for (size_t i = 0; i < miss.size(); ++i) complex->miss[i] = Gather(texts, miss[i]);
    const auto isLyric = [](const StageEvent& event) { return event.EventType == EventType::SongWords; };
    // Copy before erasing: the lyrics come from the song's events, which then lose them. Such
    // events in the appeal are erased without being copied.
    std::ranges::copy_if(complex->song.events, std::back_inserter(complex->lyrics), isLyric);
    for (Staging* staging : {&complex->song, &complex->appeal}) std::erase_if(staging->events, isLyric);
    return complex;
  }
};
}  // namespace

LiveFiles SongOf(const BasicInGamePrepareData& live) {
  // Text that is not a number gives dance 0, which is a live without a stage.
  return {live.ScoreResource, std::atoi(live.DanceResource.c_str()), int(live.MusicAttribute)};
}
void LoadComplex(const LiveFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Complex>)> done) {
  const ComplexFiles all(files);
  ReadTexts(all.Keys(), owner, [=](std::shared_ptr<const Texts> texts) {
    InBackground(
        owner,
        [=] {
          // Runs before Compile, so that the mistakes are logged even when the chart then cannot
          // be read.
          all.CheckOwnChart(*texts);
          return all.Compile(*texts);
        },
        done);
  });
}

// Reads and compiles before it returns, without an owner or a callback. Assets that are not built
// in are left out of the texts, while a chart given by path is read from its file.
std::shared_ptr<const Complex> LoadBuiltInComplex(const LiveFiles& files) {
  const ComplexFiles all(files);
  Texts texts;
  for (const std::string& key : all.Keys()) {
    const std::string name = Resources()->BuiltInOf(key);
    if (IsChartFile(key)) texts[key] = Files::Read(key).value_or("");
    else if (Files::Exists(PathOfBuiltIn(name))) texts[key] = BuiltIn<TextFile>(name)->text;
  }
  return all.Compile(texts);
}

// Three files for the front dancer, who stands in the centre. Type 1 adds a face and a mouth for
// each of the four others, 11 files in all; only these depend on back.
static StagingFiles FilesOf(const ResultFiles& files) {
  constexpr int centre = 3, glad = 1;
  const auto [type, front, back] = files;
  const auto kind = [](int position) { return StagingKind{position, frameTime, true}; };
  StagingFiles all{{Name("event/result/result_{0}_front_event_{1:00}", type, front), {.offset = frameTime}},
                   {Name("facial/result/result_{0}_front_facial_{1:00}", type, front), kind(centre)},
                   {Name("lipsync/result/result_{0}_front_lipsync_{1:00}", type, front), kind(centre)}};
  if (type == glad)
    for (const int position : {1, 2, 4, 5})
      for (const char* const part : {"facial", "lipsync"})
        all.push_back(
            {Format("common/{0}/result/result_1_back{1:00}_{0}_{2:00}.json", part, position, back), kind(position)});
  return all;
}
static StagingFiles FilesOfGameOver() {
  StagingFiles all;
  // Ten files, such as common/facial/facial_fail001_002.json for position 2.
  AddPlaces(all, "facial/facial_fail{0:000}_{1:000}", "lipsync/lipsync_fail{0:000}_{1:000}", 1);
  return all;
}
void LoadResult(const ResultFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
  LoadStaging(FilesOf(files), owner, std::move(done));
}
void LoadGameOver(Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
  LoadStaging(FilesOfGameOver(), owner, std::move(done));
}

std::vector<std::string> Keys(const LiveFiles& files) { return ComplexFiles(files).Keys(); }
std::vector<std::string> KeysOfEndings() {
  // A set, because the same key comes up again and again: the front files do not depend on back,
  // nor the back files on front. What is left is 58 files of results and 10 of the game over,
  // sorted by name.
  std::set<std::string> keys;
  const auto add = [&](const StagingFiles& files) {
    for (const StagingFile& file : files) keys.insert(file.key);
  };
  // These ranges decide which endings are listed; a result with a number beyond them would have to
  // be added here.
  for (const int type : {1, 2})
    for (const int back : {1, 2})
      for (int front = 1; front <= 7; ++front) add(FilesOf({type, front, back}));
  add(FilesOfGameOver());
  return {keys.begin(), keys.end()};
}
}  // namespace Live::DataSources
