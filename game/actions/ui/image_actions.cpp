// Images. An action that loads a picture waits for it only if `isLoadWait` is set.
#include "engine/machine.h"
#include "game/ui/widgets/image.h"
#include "game/ui/widgets/image_custom.h"

namespace VX {
STAYING_ACTION(VX_ImageCustomLoader, OwnerObject vxImageCustom, const std::string& AssetKey,
               const std::string& AssetName, const std::string& SubAssetName, const std::string& SpriteName,
               bool isLoadWait, EventName failedEvent) {
  const Ref<VX_ImageCustom> image = vxImageCustom.Get<VX_ImageCustom>();
  // The callback that ends the action is passed only when the machine waits. Without it, a failed
  // load sends no `failedEvent`.
  image->LoadAsset(AssetKey, AssetName, SubAssetName, isLoadWait ? FinishOr(failedEvent) : nullptr);
  // Set right after the load is requested, without waiting for its end.
  image->SetSpriteName(SpriteName);
  // While waiting, the action must not finish here: the callback does it, and an early Finish
  // would let the machine go on without the picture.
  if (!isLoadWait) Finish();
}
STAYING_ACTION(VX_ImageCustomRawLoader, OwnerObject vxImageCustom, const std::string& AssetKey, bool isLoadWait,
               EventName failedEvent) {
  vxImageCustom.Get<VX_ImageCustom>()->LoadRawTextureAsset(AssetKey, isLoadWait ? FinishOr(failedEvent) : nullptr);
  if (!isLoadWait) Finish();
}
STAYING_ACTION(VXE_ImageLoader, Ref<GameObject> vxImage, const std::string& AssetKey, const std::string& AssetName,
               const std::string& SubAssetName, bool isLoadWait, EventName failedEvent) {
  // With null as the callback, the load runs on unobserved and the action ends below.
  const auto done = isLoadWait ? FinishOr(failedEvent) : nullptr;
  vxImage->Get<VX_Image>()->LoadAsset(AssetKey, AssetName, SubAssetName, done);
  if (!isLoadWait) Finish();
}

// Replaces the whole colour, alpha included. To change one part, read the colour with
// VXE_ImageGetColor first.
ACTION(VXE_ImageSetColor, Ref<GameObject> targetImage, Color color) { targetImage->Get<Image>()->color = color; }
ACTION(VXE_ImageGetColor, Ref<GameObject> targetImage, Color& color) { color = targetImage->Get<Image>()->color; }
}  // namespace VX
