#include "game/resources/sprite_container.h"

#include <algorithm>

#include "engine/log.h"

namespace VX {
Own<VX_SpriteContainer> VX_SpriteContainer::Of(const Bundle& bundle, Ref<Sprite> only) {
  Own<VX_SpriteContainer> made(new VX_SpriteContainer);
  made->sprites = only ? std::vector{only} : bundle.GetAll<Sprite>();
  made->mainTexture = made->sprites.empty() ? bundle.Get<Texture>() : made->sprites.front()->texture;
  if (!made->mainTexture) return {};
  if (made->sprites.empty()) {
    made->whole_ = Own(new Sprite);
    made->whole_->texture = made->mainTexture;
    made->whole_->pixels.size = {made->mainTexture->Width(), made->mainTexture->Height()};
    made->sprites.emplace_back(made->whole_);
  }
  return made;
}

Ref<Sprite> VX_SpriteContainer::GetSprite(std::string_view name) const {
  if (sprites.size() == 1) return sprites.front();
  if (name.empty()) return nullptr;
  const auto found = std::ranges::find(sprites, name, [](const Ref<Sprite>& sprite) { return sprite->name; });
  if (found != sprites.end()) return *found;
  Assert(false, "there is no sprite {0}", name);
  return nullptr;
}
}  // namespace VX
