// The stage of a song with everybody on it. Whoever plays the song tells it what to follow:
//
//   concert->Follow(core->scoreEngine, [] { return Now.music; });
#pragma once

#include "engine/canvas.h"
#include "engine/frame.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class Concert : public InGame::StageMoment {
  FIELDS_OF(Concert, InGame::StageMoment, fade_, flash_)

 public:
  void Awake() override;
  void Update() override;
  void OnDestroy() override { SetFrameRate(30); }
  void SetPause(bool isPaused);  // hair and confetti stay in the air as they are

 private:
  Color flash_ = kWhite;  // fills the picture between a dance and an appeal
  Ref<Image> fade_;       // behind the notes
};
}  // namespace Live
