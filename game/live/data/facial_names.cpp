#include "game/live/data/facial_names.h"

#include <algorithm>
#include <map>

#include "engine/files.h"
#include "engine/format.h"

namespace Live::DataSources {
static constexpr std::string_view kEnding = ".json";
static std::string Folder() { return Files::BuiltIn("Complex/Facial/"); }

std::span<const std::string> LipSyncType() {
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

int GetArrayPosition(std::string_view type, std::span<const std::string> targetArray) {
  const auto found = std::ranges::find(targetArray, type);
  return found == targetArray.end() ? 0 : int(found - targetArray.begin());
}
int GetLipSyncType(std::string_view type) { return GetArrayPosition(type, LipSyncType()); }
int GetFacialType(std::string_view type) { return GetArrayPosition(type, GetFacialTypeList()); }

std::vector<std::string> GetFacialTypeList() {
  std::vector<std::string> names;
  for (const std::string& path : Files::List(Folder(), kEnding))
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
