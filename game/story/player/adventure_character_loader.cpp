#include "game/story/player/adventure_character_loader.h"

#include "game/resources/loading/resource_manager.h"

namespace Live {
REGISTER(AdventureCharacterLoader)

static std::string NameOf(const char* kind, int characterId, int costumeId) {
  return Format("{0}_{1:00000000}_{2}", kind, characterId, costumeId);
}
VX::VX_ResObject AdventureCharacterLoader::GetResObject(int characterId, int costumeId) {
  const std::string name = NameOf("chr_sp", characterId, costumeId);
  return VX::VX_ResObject("character/chr_sp/" + name, name);
}

void AdventureCharacterLoader::Clear() {
  exImage->LoadExImage(nullptr);
  name_.clear();
  isThere_ = false;
}
void AdventureCharacterLoader::SetImage(int characterId, int costumeId, std::function<void()> complete) {
  const std::string name = NameOf("chr", characterId, costumeId);
  if (isThere_ && name == name_) return complete ? complete() : void();
  Clear();
  face_ = 0;
  name_ = name;
  VX::VX_ResourceManager::Instance()->LoadAsset<PackedSpriteData>(
      GetResObject(characterId, costumeId), this,
      [=, this, complete = std::move(complete)](const Ref<PackedSpriteData>& sprites) {
        if (sprites && name == name_) {
          isThere_ = true;
          exImage->LoadExImage(sprites);
          exImage->DisplayImage(name + "_s");
          ShowFace();
        }
        if (complete) complete();
      },
      0, true);
}
void AdventureCharacterLoader::SetFaceImage(int characterId, int costumeId, int faceId,
                                            std::function<void()> complete) {
  if (name_ == NameOf("chr", characterId, costumeId)) {
    face_ = faceId;
    ShowFace();
  }
  if (complete) complete();
}
void AdventureCharacterLoader::ShowFace() {
  if (isThere_ && face_) exImage->SetPosition(name_ + "_f", name_ + Format("_f_{0:00}", face_));
}
Ref<GameObject> AdventureCharacterLoader::GetFaceObj() const {
  return isThere_ ? exImage->GetPosition(name_ + "_f") : nullptr;
}
}  // namespace Live
