// The pictures of one downloaded file: an atlas with its sprites, or one picture.
#pragma once

#include "engine/assets.h"
#include "engine/material.h"
#include "game/framework/words.h"
#include "game/resources/res_object.h"

namespace VX {
class VX_SpriteContainer : public Asset {
 public:
  Ref<Texture> mainTexture;
  std::vector<Ref<Sprite>> sprites;

  // A single sprite is returned for every name.
  Ref<Sprite> GetSprite(std::string_view name) const;

  // All sprites of a bundle, or only one; none when there are none. A texture without sprites counts as one.
  static Own<VX_SpriteContainer> Of(const Bundle& bundle, Ref<Sprite> only = nullptr);

 private:
  Own<Sprite> whole_;
};

class VX_SpriteCustom : public VX_ResObject {
  FIELDS_OF(VX_SpriteCustom, VX_ResObject)

 public:
  using VX_ResObject::VX_ResObject;
  Ref<VX_SpriteContainer> Resource() const { return VX_ResObject::Resource<VX_SpriteContainer>(); }
};
}  // namespace VX
