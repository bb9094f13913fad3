// The title. The game is set up anew each time it comes, and a touch begins the start.
#pragma once

#include "engine/text.h"
#include "game/app/flow/ui_scene.h"
#include "game/sound/live_sound_manager.h"

namespace Live {
class TitleScene : public UIScene {
  FIELDS_OF(TitleScene, UIScene, playerId_, version_, members_)

 public:
  void Start() override;
  Task OnActiveBegin() override;
  void OnActivated() override;  // one of the five says the name of the game
  void AnswerStart();           // and a word to the touch that starts it

 private:
  void Call(LiveSoundManager::TitleCallType call);
  Task March(Ref<GameObject> member, float after);

  Ref<Text> playerId_, version_;
  std::vector<Ref<GameObject>> members_;
  int caller_ = -1;
};
}  // namespace Live
