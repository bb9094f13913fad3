#include "game/ui/widgets/image.h"

#include "game/resources/loading/resource_manager.h"

namespace VX {
REGISTER(VX_Image)

void VX_Image::Awake() {
  if (!IsImageLoading() && !mySprite.Resource()) LoadAsset();
}
void VX_Image::LoadAsset() {
  if (mySprite.Valid()) LoadSprite(nullptr);
}
void VX_Image::LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                         EndAction endAction) {
  mySprite = VX_Sprite(AssetKey, AssetName, SubAssetName);
  LoadSprite(std::move(endAction));
}
void VX_Image::LoadSprite(EndAction endAction) {
  Load(std::move(endAction), [this](Ref<Thing> user) {
    VX_ResourceManager::Instance()->LoadAsset<Sprite>(mySprite, user, [me = Ref<VX_Image>(this)](Ref<Sprite> loaded) {
      if (me) me->Show(loaded, bool(loaded));
    });
  });
}
}  // namespace VX
