// Draws a member with one of her faces, from a downloaded set of pictures:
//
//   loader_->SetImage(characterId, costumeId, nullptr);
//   loader_->SetFaceImage(characterId, costumeId, 3, nullptr);
#pragma once

#include "game/app/flow/figures/packed_sprite_image.h"
#include "game/resources/res_object.h"

namespace Live {
class AdventureCharacterLoader : public Component {
  FIELDS_OF(AdventureCharacterLoader, Component, exImage)

 public:
  Ref<PackedSpriteImage> exImage;

  static VX::VX_ResObject GetResObject(int characterId, int costumeId);
  // Both call back once, also after a failure. A face appears together with its body.
  void SetImage(int characterId, int costumeId, std::function<void()> complete);
  void SetFaceImage(int characterId, int costumeId, int faceId, std::function<void()> complete);
  Ref<GameObject> GetFaceObj() const;  // none before there is a face
  void Clear();

 private:
  void ShowFace();
  std::string name_;  // of her pictures
  int face_ = 0;
  bool isThere_ = false;
};
}  // namespace Live
