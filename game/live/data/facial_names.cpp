#include "game/live/data/facial_names.h"

#include <filesystem>
#include <map>

#include "engine/files.h"
#include "engine/format.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/songs.h"

namespace Live::DataSources {
static constexpr std::string_view kEnding = ".json";
static std::string Folder() { return Files::BuiltIn("Complex/Facial/"); }

const std::vector<std::string>& LipSyncType() {
  static const auto& names = *new std::vector<std::string>([] {
    std::vector<std::string> all;
    for (int vowel = 0; vowel < 5; ++vowel)
      for (const int shape : {0, 1, 2, 10, 11, 12}) {
        constexpr const char *moods[] = {"Smile", "Normal", "Sad"}, vowels[] = "aiueo";
        all.push_back(Format("{0}{1:00}_{2}_{3}_{4}", vowel, shape, shape < 10 ? "Large" : "Small", moods[shape % 10],
                             std::string(1, vowels[vowel])));
      }
    for (const char* other :
         {"900_Small_Smile", "901_Middle_Smile", "902_Henoji", "903_Henoji_Strong", "904_Cat_Mouse",
          "905_Kissing_Mouse", "906_Natural_Mouse", "907_Surprised", "908_Open_Mouse", "909_Laugh_Mouse"})
      all.push_back(other);
    return all;
  }());
  return names;
}

template <class Row> static std::vector<std::string> NamesOf(auto name) {
  std::vector<std::string> names;
  for (const Row& row : MasterDataDatabase::FetchAll<Row>()) names.push_back(name(row));
  return names;
}
std::vector<std::string> TargetCharacter() {
  return NamesOf<MasterCharacter>([](auto& idol) { return Format("{0}_{1}", idol.CharacterId, idol.Name()); });
}
std::vector<std::string> FacialModelName() {
  return NamesOf<MasterCharacter>(
      [](auto& idol) { return Format("chr{0:000}_{1}_head", idol.CharacterKeyId, idol.Name()); });
}
std::vector<std::string> MusicList() {
  std::vector<std::string> names = NamesOf<MasterMusic>([](auto& song) { return song.Name(); });
  names.insert(names.begin(), "none");
  return names;
}

int GetLipSyncType(std::string_view type) { return GetArrayPosition(type, LipSyncType()); }
int GetTargetCharacter(std::string_view type) { return GetArrayPosition(type, TargetCharacter()); }
int GetFacialType(std::string_view type) { return GetArrayPosition(type, GetFacialTypeList()); }

std::vector<std::string> GetFacialTypeList() {
  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Folder(), missing))
    if (const std::string path = file.path().string(); path.ends_with(kEnding))
      names.push_back(path.substr(Folder().size(), path.size() - Folder().size() - kEnding.size()));
  return names;
}
FacialPreset GetFacialPreset(const std::string& name) {
  static auto& known = *new std::map<std::string, FacialPreset>;
  if (const auto found = known.find(name); found != known.end()) return found->second;
  const std::string path = Folder() + name + std::string(kEnding);
  const auto text = !name.empty() && Files::Exists(path) ? Files::Read(path) : std::nullopt;
  FacialPreset preset;
  if (!text || !FromJson(*text, preset, path)) return {};
  return known[name] = preset;
}
}  // namespace Live::DataSources
