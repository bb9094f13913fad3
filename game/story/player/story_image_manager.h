// The places where a story shows somebody, each with her body and one of her faces. Other code fills them by their
// index, from the left:
//
//   StoryImageManager::Instance()->LoadImageIndex(0, characterId, costumeId, nullptr);
//   StoryImageManager::Instance()->LoadFaceIndex(0, characterId, faceId, costumeId, nullptr);
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/story/player/adventure_character_loader.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class StoryImageManager : public InstantBehaviour<StoryImageManager> {
  FIELDS_OF(StoryImageManager, InstantBehaviour<StoryImageManager>, newImageContainerList)

 public:
  std::vector<Ref<AdventureCharacterLoader>> newImageContainerList;
  void LoadImageIndex(int index, int characterId, int costumeId, std::function<void()> endAction) {
    newImageContainerList.at(size_t(index))->SetImage(characterId, costumeId, std::move(endAction));
  }
  void LoadFaceIndex(int index, int characterId, int faceId, int costumeId, std::function<void()> endAction) {
    newImageContainerList.at(size_t(index))->SetFaceImage(characterId, costumeId, faceId, std::move(endAction));
  }
};

// A place of its own outside of stories, whose body and face are two images. It knows how long nobody has needed it.
class StoryImageContainer : public Component {
  FIELDS_OF(StoryImageContainer, Component, image, face)

 public:
  Ref<VX::VX_ImageCustom> image, face;
  int Id = 0, SubId = 0;   // the character and her face; 0: the place is free
  double LastUseTime = 0;  // in the seconds of the game

  bool isUsed() const { return Id != 0; }
  void Use() { LastUseTime = Now.time; }
  void Load(int characterId, int costumeId, std::function<void()> callback);
  void LoadFace(int characterId, int subId, int costumeId, std::function<void()> callback);
  void SetVisible(bool isVisible) { image->Object()->localScale = vec3(isVisible ? 1 : 0); }
};
}  // namespace Live
