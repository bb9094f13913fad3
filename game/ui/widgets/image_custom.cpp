#include "game/ui/widgets/image_custom.h"

#include "engine/log.h"
#include "game/resources/loading/resource_manager.h"

namespace VX {
REGISTER(VX_ImageCustom)

void VX_ImageCustom::Awake() {
  if (!IsImageLoading() && !spriteContainer()) LoadAsset();
}

void VX_ImageCustom::LoadAsset() {
  if (spriteCustom_.Valid()) LoadHandle(spriteCustom_, IsRawTexture, nullptr);
}
void VX_ImageCustom::LoadAsset(const std::string& AssetKey, const std::string& AssetName,
                               const std::string& SubAssetName, EndAction endAction) {
  LoadHandle(VX_SpriteCustom(AssetKey, AssetName, SubAssetName), false, std::move(endAction));
}
void VX_ImageCustom::LoadRawTextureAsset(const std::string& AssetKey, EndAction endAction) {
  if (!Assert(!AssetKey.empty(), "LoadRawTextureAsset, AssetKey is null or empty, Invalid.")) {
    if (endAction) endAction(false);
    return;
  }
  LoadHandle(VX_SpriteCustom(AssetKey, AssetKey.substr(AssetKey.rfind('/') + 1)), true, std::move(endAction));
}

static bool NameTheSame(const VX_ResObject& a, const VX_ResObject& b) {
  return a.assetKey == b.assetKey && a.assetName == b.assetName && a.subAssetName == b.subAssetName;
}
void VX_ImageCustom::LoadHandle(const VX_SpriteCustom& handle, bool isRaw, EndAction endAction) {
  const bool isSame = isRaw == IsRawTexture && NameTheSame(handle, spriteCustom_);
  if (isSame && (IsImageLoading() || spriteContainer())) return Join(std::move(endAction));
  spriteCustom_ = handle;
  IsRawTexture = isRaw;
  Load(std::move(endAction), [this](Ref<Thing> user) {
    const auto show = [me = Ref<VX_ImageCustom>(this)](Ref<VX_SpriteContainer> container) {
      if (!me) return;
      me->spriteCustom_.SetResource(container);
      me->Show(me->Chosen(), bool(container));
    };
    const Ref<VX_ResourceManager> manager = VX_ResourceManager::Instance();
    if (IsRawTexture) manager->LoadRawTextureSpriteContainer(spriteCustom_, user, show, LoadWeight, isDecoration);
    else manager->LoadAsset<VX_SpriteContainer>(spriteCustom_, user, show, LoadWeight, isDecoration);
  });
}

Ref<Sprite> VX_ImageCustom::Chosen() const {
  return spriteContainer() ? spriteContainer()->GetSprite(spriteName_) : nullptr;
}
void VX_ImageCustom::SetSpriteName(const std::string& name) {
  spriteName_ = name;
  if (!IsImageLoading() && spriteContainer()) sprite = Chosen();
}
void VX_ImageCustom::SetSpriteCustom(const VX_SpriteCustom& handle) {
  spriteCustom_ = handle;
  spriteCustom_.SetResource(handle.Resource());
  ShowOther(Chosen());
}
}  // namespace VX
