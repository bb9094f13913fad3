#include "game/characters/character_files.h"

#include <algorithm>

#include "game/characters/character_model.h"
#include "game/characters/physics/chain_bone_parameters.h"
#include "game/framework/utility/string_utility.h"
#include "game/live/data/data_sources.h"

namespace Live {
using HXBase::Utility::StringUtility::ToLower;

std::vector<std::string> CharacterFiles::Heads(int character) {
  return {Format("chr{0:000}_1_head", character), "chr001_1_head"};
}
std::vector<std::string> CharacterFiles::Bodies(int character, int costume, std::string_view bodyType) {
  const auto name = [=](int id) { return Format("cos{0:00000000}_{1}", id, bodyType); };
  return {name(costume), name(character * 100000 + 1), name(100001), "cos00100001_normal"};
}
std::vector<std::string> CharacterFiles::FacialMotions(int character) {
  return {Format("chr{0:000}_1_facial", character), "chr001_1_facial"};
}
std::string CharacterFiles::FirstThere(const char* folder, const std::vector<std::string>& names) {
  const auto found =
      std::ranges::find_if(names, [=](const std::string& name) { return ResourceLoader::IsExist(folder + name); });
  return found == names.end() ? names.front() : *found;
}

std::string CharacterFiles::Texture(int costume, std::string& bodyType, std::string& skinColor) {
  const auto find = [costume](const std::string& body, const std::string& skin) {
    const std::string name = Format("cos{0:00000000}_{1}_{2}@color", costume, body, skin);
    return ResourceLoader::IsExist(kTextures + name) ? name : "";
  };
  if (std::string own = find(bodyType, skinColor); !own.empty()) return own;
  for (const char* const body : {"child", "slim", "normal", "buxom"})
    for (const char* const skin : {"n", "w", "b", "k"})
      if (std::string other = find(body, skin); !other.empty()) {
        bodyType = body;
        skinColor = skin;
        return other;
      }
  return {};
}

std::vector<std::string> CharacterFiles::Keys(const CharacterTables& tables, int character, int costume, int danceId,
                                              int attribute, int slot) {
  const CharacterInformation& her = tables.characters.GetCharacterInformation(character);
  std::string bodyType = ToLower(her.BodyType), skinColor = ToLower(her.SkinColor);
  const std::string person = Format("{0:000}", character);
  std::vector<std::string> parts{FirstThere(kModels, Bodies(character, costume, bodyType))};
  const auto add = [&](const AccessoryInformation* accessory) {
    if (accessory) parts.push_back("acc" + accessory->AccessoryId);
  };
  add(tables.accessories.GetAccessoryInformation(character, costume));
  for (const int microphone : {CharacterModel::HandMic, CharacterModel::StandMic, CharacterModel::HeadSet})
    for (const char* const bone : {"Left_Hand", "Right_Hand", "Head"})
      add(tables.accessories.Get2ndAccessoryInformation(microphone, bone));

  std::vector<std::string> keys{kModels + FirstThere(kModels, Heads(character)),
                                kFaces + FirstThere(kFaces, FacialMotions(character)),
                                kTextures + Texture(costume, bodyType, skinColor)};
  const auto addAll = [&](std::vector<std::string> more) { std::ranges::move(more, std::back_inserter(keys)); };
  DataSources::LiveFiles worn{.danceId = danceId, .attribute = attribute, .worn = {{person, {}}}};
  for (const int dance : {-1, danceId}) addAll(PartFiles{person, Format("{0}", costume), dance, slot}.Keys());
  for (const std::string& part : parts) {
    keys.push_back(kModels + part);
    for (const int dance : {-1, danceId}) addAll(PartFiles{part, person, dance, slot}.Keys());
    worn.worn.push_back({part, {}});
  }
  addAll(DataSources::Keys(worn));
  return keys;
}
}  // namespace Live
