#include "game/live/data/data_sources.h"

#include <algorithm>

#include "engine/files.h"
#include "engine/format.h"
#include "engine/job.h"
#include "game/framework/settings.h"
#include "game/live/data/event_type.h"
#include "game/live/data/timeline_export.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live::DataSources {
namespace {
using Texts = std::unordered_map<std::string, std::string>;  // indexed by asset key

bool IsChartFile(const std::string& key) { return !key.starts_with("common/"); }  // then it is a path
std::string BuiltInName(const std::string& key) {
  constexpr std::string_view score = "common/score/";
  const std::string name = key.substr(0, key.rfind('.'));
  return name.starts_with(score) ? "charts/" + name.substr(score.size()) : "concerts/" + name;
}
bool IsOnDevice(const std::string& key) {
  return Files::Exists(IsChartFile(key) ? key : PathOfBuiltIn(BuiltInName(key)));
}
std::string TextOnDevice(const std::string& key) {
  if (IsChartFile(key)) return Files::Read(key).value_or("");
  const Ref<TextFile> file = IsOnDevice(key) ? BuiltIn<TextFile>(BuiltInName(key)) : nullptr;
  return file ? file->text : "";
}

// Reads the existing files. Those of the server come before the built-in ones.
void ReadTexts(const std::vector<std::string>& keys, Ref<Thing> owner,
               std::function<void(std::shared_ptr<const Texts>)> done) {
  const auto texts = std::make_shared<Texts>();
  const auto open = std::make_shared<size_t>(keys.size() + 1);
  const auto close = [=, done = std::move(done)] {
    if (--*open == 0) done(texts);
  };
  const Ref<VX::VX_ResourceManager> resources = VX::VX_ResourceManager::Instance();
  for (const std::string& key : keys) {
    const auto take = [=](std::optional<std::string> text) {
      if (!text) text = TextOnDevice(key);
      if (!text->empty()) (*texts)[key] = std::move(*text);
      close();
    };
    const auto read = [=](const std::string& path) {
      if (path.empty()) return take({});
      VX::Settings::Get();  // only this thread can read them, and the other one needs the password in them
      InBackground(
          owner, [path] { return ResourceManagerLogic::GetTextFileStr(path); }, take);
    };
    if (resources->Logic() && resources->ExistAssetOnServer(key)) resources->Download(key, owner, read);
    else take({});
  }
  close();
}

// ---- all files of a live

template <class Key> void Append(std::vector<Key>& into, std::vector<Key>& from) {
  into.insert(into.end(), std::move_iterator(from.begin()), std::move_iterator(from.end()));
}
void Append(Staging& into, Staging from) {
  Append(into.events, from.events);
  Append(into.facials, from.facials);
  Append(into.lipSyncs, from.lipSyncs);
}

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

Staging Gather(const Texts& texts, StagingFiles files, double offset = 0) {
  Staging all;
  for (StagingFile& file : files) {
    file.kind.offset += offset;
    const auto text = texts.find(file.key);
    if (text == texts.end()) continue;
    Staging staging = ReadStaging(text->second, file.key, file.kind);
    if (!file.wearers.empty()) KeepEventsOf(file.wearers, staging);
    Append(all, std::move(staging));
  }
  SortByTime(all);
  return all;
}

void LoadStaging(StagingFiles files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
  std::vector<std::string> keys;
  for (const StagingFile& file : files) keys.push_back(file.key);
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
    if (!name.empty()) chart = name.ends_with(".json") ? name : Name("score/" + name);
    const int dance = files.danceId;
    if (!dance) return;
    constexpr int withAttributes = 4;  // this dance has one event file for each attribute
    const std::string number =
        dance == withAttributes ? Format("{0:000}_{1:00}", dance, files.attribute) : Format("{0:000}", dance);
    for (const Worn& worn : files.worn) AddWorn(worn, number);
    if (!files.worn.empty()) return;
    song.push_back({Format("common/event/event{0}.json", number)});
    AddPlaces(song, "facial/facial_dance{0:000}_{1}", "lipsync/lipsync_dance{0:000}_{1}", dance);
    appeal.push_back({Name("event/appeal/appeal_event{0:000}", dance)});
    AddPlaces(appeal, "facial/appeal/appeal_facial_dance{0:000}_{1}", "lipsync/appeal/appeal_lipsync_dance{0:000}_{1}",
              dance);
    for (int i = 0; i < Complex::missMotionNumber; ++i) {
      // The score engine sets the position when the slip starts.
      const StagingKind face{.position = 1, .offset = frameTime};
      miss[size_t(i)] = {{Name("event/miss/miss_event{0:00}", i + 1)},
                         {Name("facial/miss/miss_facial{0:00}", i + 1), face},
                         {Name("lipsync/miss/miss_lipsync{0:00}", i + 1), face}};
    }
  }

  void AddWorn(const Worn& worn, const std::string& dance) {
    const auto add = [&](StagingFiles& files, std::string_view pattern, const std::string& which) {
      files.push_back({.key = Format(pattern, worn.name, which), .wearers = worn.positions});
    };
    add(song, "common/event/cloth/cloth_event_{0}_{1}.json", dance);
    add(appeal, "common/event/cloth/appeal/cloth_appeal_event_{0}_{1}.json", dance);
    for (int i = 0; i < Complex::missMotionNumber; ++i)
      add(miss[size_t(i)], "common/event/cloth/miss/cloth_miss_event_{0}_{1}.json", Format("{0:00}", i + 1));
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
    complex->attribute = attribute;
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

void LoadComplex(const LiveFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Complex>)> done) {
  const ComplexFiles all(files);
  ReadTexts(all.Keys(), owner, [=](std::shared_ptr<const Texts> texts) {
    InBackground(
        owner, [=] { return all.Compile(*texts); }, done);
  });
}

std::shared_ptr<const Complex> LoadBuiltInComplex(const LiveFiles& files) {
  const ComplexFiles all(files);
  Texts texts;
  for (const std::string& key : all.Keys())
    if (std::string text = TextOnDevice(key); !text.empty()) texts[key] = std::move(text);
  return all.Compile(texts);
}

std::vector<std::string> Keys(const LiveFiles& files) { return ComplexFiles(files).Keys(); }
std::vector<std::string> MissingFiles(const LiveFiles& files) {
  const auto resources = VX::VX_ResourceManager::Instance();
  std::vector<std::string> keys = Keys(files);
  std::erase_if(keys, [&](const std::string& key) {
    return !resources->Logic() || !resources->ExistAssetOnServer(key) || resources->ExistsAsset(key) || IsOnDevice(key);
  });
  return keys;
}

void LoadResult(const ResultFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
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
  LoadStaging(std::move(all), owner, std::move(done));
}

void LoadGameOver(Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done) {
  StagingFiles all;
  AddPlaces(all, "facial/facial_fail{0:000}_{1:000}", "lipsync/lipsync_fail{0:000}_{1:000}", 1);
  LoadStaging(std::move(all), owner, std::move(done));
}
}  // namespace Live::DataSources
