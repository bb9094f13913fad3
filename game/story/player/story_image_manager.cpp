#include "game/story/player/story_image_manager.h"

namespace Live {
REGISTER(StoryImageManager)
REGISTER(StoryImageContainer)

static void LoadSprite(const Ref<VX::VX_ImageCustom>& image, const VX::VX_ResObject& sprites, const std::string& name,
                       std::function<void()> callback) {
  image->SetSpriteName(name);
  image->LoadAsset(sprites.assetKey, sprites.assetName, "", [callback = std::move(callback)](bool isThere) {
    Assert(isThere, "load image failed.");
    if (callback) callback();
  });
}
void StoryImageContainer::Load(int characterId, int costumeId, std::function<void()> callback) {
  Use();
  Id = characterId;
  LoadSprite(image, AdventureCharacterLoader::GetResObject(characterId, costumeId),
             Format("chr_{0:00000000}_{1}_s", characterId, costumeId), std::move(callback));
}
void StoryImageContainer::LoadFace(int characterId, int subId, int costumeId, std::function<void()> callback) {
  Use();
  SubId = subId;
  LoadSprite(face, AdventureCharacterLoader::GetResObject(characterId, costumeId),
             Format("chr_{0:00000000}_{1}_f_{2:00}", characterId, costumeId, subId), std::move(callback));
}
}  // namespace Live
