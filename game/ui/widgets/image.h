// An image that shows one sprite of a downloaded atlas.
#pragma once

#include "game/resources/res_object.h"
#include "game/ui/widgets/loaded_image.h"

namespace VX {
class VX_Sprite : public VX_ResObject {
  FIELDS_OF(VX_Sprite, VX_ResObject)

 public:
  using VX_ResObject::VX_ResObject;
  Ref<Sprite> Resource() const { return VX_ResObject::Resource<Sprite>(); }
  bool IsSubAssetRequired() const override { return true; }
};

class VX_Image : public LoadedImage {
  FIELDS_OF(VX_Image, LoadedImage, mySprite)

 public:
  VX_Sprite mySprite;
  void LoadAsset();  // loads the picture of the handle
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                 EndAction endAction);
  void Awake() override;

 private:
  void LoadSprite(EndAction endAction);
};
}  // namespace VX
