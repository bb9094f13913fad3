// The image behind nearly every downloaded picture:
//
//   jacket_->LoadAsset("jacket/jacket_00000012", "jacket_00000012");
//
// One whose handle a document fills loads by itself.
#pragma once

#include "game/resources/sprite_container.h"
#include "game/ui/widgets/loaded_image.h"

namespace VX {
class VX_ImageCustom : public LoadedImage {
  FIELDS_OF(VX_ImageCustom, LoadedImage, spriteName_, spriteCustom_, IsRawTexture, LoadWeight)

 public:
  int LoadWeight = 0;         // of its requests; lower ones come first
  bool IsRawTexture = false;  // the handle names a picture file, not a bundle

  void LoadAsset();  // what the handle names, also again after it has failed
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName = {},
                 EndAction endAction = nullptr);
  void LoadRawTextureAsset(const std::string& AssetKey, EndAction endAction = nullptr);

  // Which sprite of the container; it may be named before that is there.
  const std::string& SpriteName() const { return spriteName_; }
  void SetSpriteName(const std::string& name);
  // One that somebody else has loaded and keeps; an empty one clears the image.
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
