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

  // The only sprite answers to every name.
  Ref<Sprite> GetSprite(std::string_view name) const;

  // All pictures of a bundle, or only one; empty when there are none. A texture without sprites becomes one.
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
