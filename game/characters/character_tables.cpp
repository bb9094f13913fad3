#include "game/characters/character_tables.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "game/framework/utility/string_utility.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/whole_files.h"

namespace Live {
using HXBase::Utility::StringUtility::ParseInt;
using HXBase::Utility::StringUtility::ToLower;

static float ToNumber(std::string_view text, float usual = 0) {
  float value = usual;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return std::isfinite(value) ? value : usual;
}

vec3 AccessoryInformation::Translation() const {
  return 0.01f * vec3(-ToNumber(TranslateX), ToNumber(TranslateY), ToNumber(TranslateZ));
}
vec3 AccessoryInformation::Rotation() const { return {ToNumber(RotateX), ToNumber(RotateY), ToNumber(RotateZ)}; }
vec3 AccessoryInformation::Scale() const { return {ToNumber(ScaleX, 1), ToNumber(ScaleY, 1), ToNumber(ScaleZ, 1)}; }

const AccessoryInformation* AccessoryInformations::GetAccessoryInformation(int characterId, int costumeId) const {
  for (const AccessoryInformation& one : accessoryinformation)
    if ((ParseInt(one.CharacterId) == characterId && ParseInt(one.CostumeId) == costumeId) ||
        (!UseItem.empty() && one.AccessoryId == UseItem))
      return &one;
  return nullptr;
}
const AccessoryInformation* AccessoryInformations::Get2ndAccessoryInformation(int accessoryId,
                                                                              std::string_view attachBone) const {
  for (const AccessoryInformation& one : accessoryinformation)
    if (ParseInt(one.AccessoryId) == accessoryId && one.AttachBone == attachBone) return &one;
  return nullptr;
}

const CharacterInformation& CharacterInformations::GetCharacterInformation(int characterId) const {
  for (const CharacterInformation& one : characterinformations)
    if (one.CharacterID == characterId) return one;
  LogError("the table of characters has no {0}", characterId);
  static const CharacterInformation usual;
  return usual;
}

std::vector<std::string> CharacterInformations::GetCharacterNameList() const {
  std::vector<std::string> names;
  for (const CharacterInformation& one : characterinformations) names.push_back(one.Name);
  return names;
}
std::vector<int> CharacterInformations::GetCharacterIdList() const {
  std::vector<int> ids;
  for (const CharacterInformation& one : characterinformations) ids.push_back(one.CharacterID);
  return ids;
}

const MotionInfoFormation& MotionInfoFormations::GetMotionFormation(std::string_view musicId) const {
  for (const MotionInfoFormation& one : motionInfo)
    if (one.MusicId == musicId) return one;
  static const MotionInfoFormation usual;
  return usual;
}

PartLoopMotions ReadPartLoopMotions(const CsvUtility::Rows& rows) {
  PartLoopMotions all;
  for (const std::vector<std::string>& row : rows)
    if (row.size() >= 5 && !row[0].empty())
      all.try_emplace(row[0], PartLoopMotion{ToNumber(row[1]), ToNumber(row[2]), ToNumber(row[3]), ToNumber(row[4])});
  return all;
}

// ---- files

static Task Read(std::string name, Ref<Thing> owner, std::function<void(const std::string& text)> take) {
  const std::string key = "common/csv/3dresource/" + ToLower(name);
  const Ref<VX::VX_ResourceManager> resources = VX::VX_ResourceManager::Instance();
  if (!resources->Logic() || !resources->ExistAssetOnServer(key)) co_return;
  Answer<std::optional<std::string>> text;
  VX::WholeFiles::LoadBytesAsset(VX::VX_ResObject(key), owner, text);
  if (const std::optional<std::string> found = co_await text) take(*found);
}
template <class Table> static Task ReadTable(std::string name, Ref<Thing> owner, Table* into) {
  return Read(name, owner, [=](const std::string& text) {
    if (!FromJson(text, *into, name)) *into = {};
  });
}

// Each character needs a slot, and each slot a character. Wrong values are replaced by the usual ones, the others stay.
void MotionInfoFormation::Complete() {
  const MotionInfoFormation usual;
  const auto keep = [this](bool isGood, auto& mine, const auto& usual) {
    if (!isGood) LogError("the formation of dance {0} is not complete", MusicId);
    if (!isGood) mine = usual;
  };
  keep(std::ranges::is_permutation(Formations, usual.Formations), Formations, usual.Formations);
  keep(StandMicMotionNames.size() == 5, StandMicMotionNames, usual.StandMicMotionNames);
  keep(IsExistAppealMotion.size() == 5, IsExistAppealMotion, usual.IsExistAppealMotion);
  keep(ParticleEmissionRate.size() == 3, ParticleEmissionRate, usual.ParticleEmissionRate);
}

Task CharacterTables::Load() {
  co_await All(ReadTable("accessory.json", this, &accessories), ReadTable("character_info.json", this, &characters),
               ReadTable("music_formation.json", this, &formations),
               Read("MotionList.csv", this, [this](auto& text) { motionList = CsvUtility::CsvToList(text); }),
               Read("part_loopmotion_list.csv", this,
                    [this](auto& text) { partLoopMotions = ReadPartLoopMotions(CsvUtility::CsvToList(text)); }));
  for (MotionInfoFormation& one : formations.motionInfo) one.Complete();
}
}  // namespace Live
