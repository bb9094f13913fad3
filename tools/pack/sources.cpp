#include "tools/pack/sources.h"

#include <algorithm>
#include <numeric>

#include "engine/files.h"
#include "tools/pack/importers.h"
#include "tools/pack/media/painting.h"
#include "tools/pack/names.h"
#include "tools/pack/served.h"

namespace fs = std::filesystem;

namespace pack {
static void ImportFont(const std::string& file, Package& into) {  // as it is
  into.AddFile(".ttf", engine::Files::Read(file).value());
}
Import ImporterOf(const std::string& source) {
  if (fs::is_directory(source)) return ImportDrawings;
  for (const auto& [ending, import] : std::initializer_list<std::pair<const char*, Import>>{{".cues.json", ImportCues},
                                                                                            {".json", ImportDocument},
                                                                                            {".txt", ImportDocument},
                                                                                            {".csv", ImportDocument},
                                                                                            {".shader", ImportDocument},
                                                                                            {".png", ImportPicture},
                                                                                            {".jpg", ImportPicture},
                                                                                            {".glb", ImportModel},
                                                                                            {".gltf", ImportModel},
                                                                                            {".ttf", ImportFont}})
    if (ToLower(source).ends_with(ending)) return import;
  return nullptr;
}
bool IsSoundFile(const fs::path& file) { return file.extension() == ".opus" || file.extension() == ".wav"; }
bool IsPictureFile(const fs::path& file) { return file.extension() == ".png" || file.extension() == ".jpg"; }
bool IsTextFile(const std::string& file) {
  const fs::path name = fs::path(file).filename();
  return ImporterOf(file) == ImportDocument && name.extension() != ".shader" && !name.stem().has_extension();
}
bool IsTake(const std::string& file) { return file.ends_with(".take.json"); }
bool IsDocument(const std::string& file) { return file.ends_with(".json") && !file.ends_with(".cues.json"); }

std::string NameOfPacked(const fs::path& source) {
  const std::string file = source.filename();
  return ToLower((source.parent_path() / file.substr(0, file.find('.'))).string());
}

static std::string StampOfFile(const fs::path& file) {
  return file.string() + " " + std::to_string(fs::file_size(file)) + " " +
         std::to_string(fs::last_write_time(file).time_since_epoch().count()) + "\n";
}
template <class Files> static std::string StampOfAll(const Files& files, auto counts) {
  std::set<std::string> stamps;
  for (const fs::directory_entry& entry : files)
    if (counts(entry.path())) stamps.insert(StampOfFile(entry.path()));
  return std::accumulate(stamps.begin(), stamps.end(), std::string());
}
std::string StampOf(const fs::path& source, const std::set<std::string>& others) {
  const fs::path folder = source.has_parent_path() ? source.parent_path() : ".";
  if (fs::is_directory(source))
    return StampOfAll(fs::directory_iterator(source), [&](const fs::path& file) { return !others.contains(file); });
  std::string stamp = StampOfFile(source);
  const Import import = ImporterOf(source);
  if (import == ImportCues)
    stamp += StampOfAll(fs::recursive_directory_iterator(folder), [](const fs::path& file) {
      return IsSoundFile(file) ||
             (file.extension() == ".json" && fs::exists(fs::path(file).replace_extension(".opus")));
    });
  if (import == ImportModel && fs::exists(folder / kMaterialRules)) stamp += StampOfFile(folder / kMaterialRules);
  if (import == ImportPicture)
    for (const char* const rules : {kCuts, kPictureRules})
      if (fs::exists(folder / rules)) stamp += StampOfFile(folder / rules);
  if (source.extension() == ".svg")
    for (const std::string& link : Drawing(source).Links())
      if (fs::exists(folder / link)) stamp += StampOfFile(folder / link);
  return stamp;
}

std::string StampOfSources() {
  return StampOfAll(fs::recursive_directory_iterator("."),
                    [](const fs::path& file) { return !fs::is_directory(file); });
}

std::string StampOfPacker(bool readsDocuments) {
  const fs::path program = "/proc/self/exe";  // a build may have replaced its file meanwhile
  const fs::path packer = fs::read_symlink(program).parent_path() / "packer.stamp";  // created by the build
  return StampOfFile(readsDocuments || !fs::exists(packer) ? program : packer);
}
}  // namespace pack
