/*
 * Finds and reads the parameter files of one part, trying the most specific name first. Names
 * builds the candidates and KeyOf turns each into a resource key; Keys and Read walk them in the
 * same order, one kind of file at a time. Load runs the four kinds together and stores what each
 * one parses in its own optional.
 */
#include "game/characters/physics/chain_bone_parameters.h"

#include "game/framework/utility/string_utility.h"
#include "game/resources/loading/resource_manager.h"

namespace Live {
using HXBase::Utility::StringUtility::ToLower;

std::vector<std::string> PartFiles::Names(std::string_view kind) const {
  // With part "001", owner "100002" and kind "ChainBone", general is "001_ChainBoneParameter" and
  // own is "001_ChainBoneParameter_100002". The general name must stay last in the list, since
  // Save takes it from there.
  const std::string general = Format("{0}_{1}Parameter", part, kind), own = general + "_" + owner;
  const std::string dance = own + Format("_{0:000}", danceMotionId);
  return {dance + Format("_{0}", dancePositionIndex), dance, own, general};
}
std::string PartFiles::KeyOf(const std::string& name) const {
  return ToLower("resource3d/ChainBoneColliderParameters/" + part + "/" + name);
}

std::vector<std::string> PartFiles::Keys() const {
  std::vector<std::string> keys;
  for (const char* kind : {"ChainBone", "ChainLink", "Capsule", "Cloth"})
    for (const std::string& name : Names(kind))
      if (const std::string key = KeyOf(name); VX::VX_ResourceManager::Instance()->Exists(key)) {
        keys.push_back(key);
        break;
      }
  return keys;
}

// A name that leads to another folder finds nothing.
static bool IsName(std::string_view part) { return part.find_first_of("/\\.") == part.npos; }

template <class Record> static Task Read(PartFiles files, std::string kind, Ref<Thing> keeper,
                                         std::function<void(ParameterInformation<Record>)> take) {
  const Ref<VX::VX_ResourceManager> resources = VX::VX_ResourceManager::Instance();
  if (!IsName(files.part + files.owner)) co_return;
  for (const std::string& name : files.Names(kind)) {
    const std::string key = files.KeyOf(name);
    if (!resources->Exists(key)) continue;
    Answer<std::vector<Ref<TextFile>>> loaded;
    resources->LoadAssets<TextFile>(VX::VX_ResObject(key, name), keeper, loaded);
    co_await Until([&] { return loaded.IsOver() || !keeper; });  // nobody answers without a keeper
    if (!keeper) co_return;
    const Ref<TextFile> file = loaded.Result().empty() ? nullptr : loaded.Result()[0];
    // A file that exists but does not load gives way to the next, less specific name. One that
    // loads but is empty or does not parse ends the search, and the old value stays.
    if (!file) continue;
    ParameterInformation<Record> read;
    if (!file->text.empty() && FromJson(file->text, read, name)) take(std::move(read));
    co_return;
  }
}

template <class Record> static auto Into(std::optional<ParameterInformation<Record>>& into) {
  // The function keeps a reference to the optional, so the ChainBoneParameters must outlive the
  // reading.
  return std::function([&into](ParameterInformation<Record> read) { into = std::move(read); });
}
Task ChainBoneParameters::Load(PartFiles files, Ref<Thing> keeper) {
  co_await All(Read(files, "ChainBone", keeper, Into(bones)), Read(files, "ChainLink", keeper, Into(links)),
               Read(files, "Capsule", keeper, Into(capsules)), Read(files, "Cloth", keeper, Into(cloths)));
}
}  // namespace Live
