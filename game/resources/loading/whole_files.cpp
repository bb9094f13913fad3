#include "game/resources/loading/whole_files.h"

#include "engine/files.h"
#include "engine/job.h"
#include "game/framework/settings.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace VX {
using Read = std::optional<std::string> (*)(const std::string& path);

static void Load(const std::string& assetKey, Ref<Thing> owner, WholeFiles::Callback callback, int weight, Read read) {
  VX_ResourceManager::Instance()->Download(
      assetKey, owner,
      [=](const std::string& path) {
        Settings::Get();  // only this thread can read them, and the other one needs the password in them
        InBackground(
            owner, [=] { return path.empty() ? std::nullopt : read(path); }, callback);
      },
      weight);
}
static bool FindBuiltIn(const VX_ResObject& handle, Ref<Thing> dependant, const WholeFiles::Callback& callback) {
  const Ref<VX_ResourceManager> resources = VX_ResourceManager::Instance();
  const std::string path = PathOfBuiltIn(resources->BuiltInOf(handle.assetKey));
  if (resources->IsReplaced(handle.assetKey) || !Files::Exists(path)) return false;
  Bundle::Read(path, dependant, [callback, name = handle.assetName](Ref<Bundle> file) {
    const Ref<TextFile> found = file ? file->Get<TextFile>(name) : nullptr;
    callback(found ? std::optional(found->text) : std::nullopt);
  });
  return true;
}
static std::optional<std::string> ReadStored(const std::string& path) { return Files::Read(path); }

void WholeFiles::LoadTextAsset(const VX_ResObject& handle, Ref<Thing> dependant, Callback callback, int weight) {
  if (!FindBuiltIn(handle, dependant, callback))
    Load(handle.assetKey, dependant, std::move(callback), weight, ReadStored);
}
void WholeFiles::LoadBytesAsset(const VX_ResObject& handle, Ref<Thing> dependant, Callback callback, int weight) {
  if (!FindBuiltIn(handle, dependant, callback))
    Load(handle.assetKey, dependant, std::move(callback), weight, Live::ResourceManagerLogic::GetTextFileBytes);
}
void WholeFiles::LoadTextAssetExternal(const std::string& assetKey, Ref<Thing> owner, Callback callback, int weight) {
  Load(assetKey, owner, std::move(callback), weight, ReadStored);
}
void WholeFiles::LoadBytesAssetExternal(const std::string& assetKey, Ref<Thing> owner, Callback callback, int weight) {
  Load(assetKey, owner, std::move(callback), weight, ReadStored);
}

void WholeFiles::LoadRawTextureAsset(const VX_ResObject& handle, Ref<Thing> dependant,
                                     std::function<void(Ref<Texture>)> callback, int weight) {
  const auto answer = [callback = std::move(callback)](const Ref<VX_SpriteContainer>& picture) {
    callback(picture ? picture->mainTexture : nullptr);
  };
  VX_ResourceManager::Instance()->LoadRawTextureSpriteContainer(handle, dependant, answer, weight);
}
}  // namespace VX
