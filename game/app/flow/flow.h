// Leads through the screens that come from the resource server: songs, cards, profiles. It comes with screens/flow and
// removes itself when the player goes back to the home screen. Five lines cover the picture at every change.
#pragma once

#include <set>

#include "game/app/flow/dialog.h"
#include "game/data/player/owned_card.h"
#include "game/data/session/server_host.h"
#include "game/sound/live_sound_manager.h"
#include "game/ui/popup/modal_layer.h"
#include "game/ui/scene/camera_depth.h"
#include "game/ui/scene/game_manager_base.h"
#include "game/ui/wipe.h"

namespace Live {
class Flow : public VX::GameManagerBase<Flow>, public Live::ServerHost {
  FIELDS_OF(Flow, VX::GameManagerBase<Flow>, firstScene, lines, blocker, depth)

 public:
  std::string firstScene;
  int person = 1;  // whose profile is opened next
  // The state of the screens, for when the player comes back to them.
  std::string song;  // its jacket
  std::set<std::string> likedSongs{"jacket_00000001"};
  std::vector<std::shared_ptr<OwnedCard>> cards;
  CardChoice choice;
  vec2 albumPosition{0};
  // Downloads her voice first, if necessary. The voice stops when `asking` is destroyed.
  static void LetSpeak(Ref<Component> asking, const Live::MasterCard& card, Live::LiveSoundManager::CardVoiceType type);
  void PlayLive(const std::string& score);  // "lemon_line_hard"; then the songs come back
  void Leave();
  // The home screen is behind the lines when they come for the first time, and when they go for the last time.
  bool IsHomeVisible() const { return isHomeVisible_; }

  void Start() override;
  void Update() override;
  bool ShowError(const std::string& error, bool isStorageFull, std::function<void()> retry) override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;
  VX::VX_UI_SceneLoader& sceneLoader() override { return *loader_; }
  void OnSceneLoaded(Ref<VX::SceneBase> scene, bool isCancel) override;

 private:
  class Loader;
  Task Open();
  Task Cover();
  Task Uncover();
  void Ask(std::function<void(bool isAgain)> answer);
  void TellFailure();

  Ref<Ui::Wipe> lines;
  Ref<VX::VX_UI_ModalLayer> blocker;  // keeps touches from the screens while they change
  Ref<VX::CameraDepthControl> depth;  // of both: above all dialogs but those that tell of a failure
  Own<VX::VX_UI_SceneLoader> loader_;
  bool isHomeVisible_ = true, isCovered_ = false, isLeaving_ = false;
  std::vector<std::function<void(bool isAgain)>> answers_;  // for all that failed; the player is asked once
  Ref<Dialog> failure_;
  std::string way_;  // the scenes so far
};
}  // namespace Live
