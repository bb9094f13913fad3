// The root of the stage, above the dancers, the camera and the scenery. It shows the song of a score engine:
//
//   concert->Follow(core->scoreEngine, [] { return Now.music; });
#pragma once

#include "engine/frame.h"
#include "engine/image.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class Concert : public InGame::StageMoment {
  FIELDS_OF(Concert, InGame::StageMoment, fade_, flash_)

 public:
  void Awake() override;
  void Update() override;
  // Loads all that this song needs: the stage, the characters of the live's parameters, and their dance. They leave
  // when the concert is destroyed, or before.
  Task LoadCharacters(std::shared_ptr<const Complex> song);
  void CleanupCharacters();
  void SetPause(bool isPaused);  // also freezes hair and lasers
  void OnDestroy() override { CleanupCharacters(); }

 private:
  Color flash_ = kWhite;  // fills the picture between a dance and an appeal
  Ref<Image> fade_;       // covers the stage, behind the notes
  bool hasCharacters_ = false;
};
}  // namespace Live
