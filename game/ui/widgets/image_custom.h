// An image that shows a downloaded picture:
//
//   jacket_->LoadAsset("jacket/jacket_00000012", "jacket_00000012");
//
// An image whose handle is set in a document loads its picture by itself.
#pragma once

#include "game/resources/sprite_container.h"
#include "game/ui/widgets/loaded_image.h"

namespace VX {
class VX_ImageCustom : public LoadedImage {
  FIELDS_OF(VX_ImageCustom, LoadedImage, spriteName_, spriteCustom_, IsRawTexture, LoadWeight, isDecoration)

 public:
  int LoadWeight = 0;         // priority of its requests; lower numbers come first
  bool IsRawTexture = false;  // the handle names a picture file instead of a bundle
  bool isDecoration = false;  // stays empty without a word to the player when its picture cannot be had

  void LoadAsset();  // loads the picture of the handle, also again after a failure
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName = {},
                 EndAction endAction = nullptr);
  void LoadRawTextureAsset(const std::string& AssetKey, EndAction endAction = nullptr);

  // Chooses a sprite of the container, also before the container is loaded.
  const std::string& SpriteName() const { return spriteName_; }
  void SetSpriteName(const std::string& name);
  // Shows a container that somebody else keeps loaded. An empty Ref clears the image.
  const VX_SpriteCustom& SpriteCustom() const { return spriteCustom_; }
  void SetSpriteCustom(const VX_SpriteCustom& handle);
  Ref<VX_SpriteContainer> spriteContainer() const { return spriteCustom_.Resource(); }

  void Awake() override;

 private:
  void LoadHandle(const VX_SpriteCustom& handle, bool isRaw, EndAction endAction);
  Ref<Sprite> Chosen() const;
  std::string spriteName_;
  VX_SpriteCustom spriteCustom_;
};
}  // namespace VX
