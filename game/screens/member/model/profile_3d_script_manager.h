// How the idol on a profile answers touches: with the same actions as in the home room.
#pragma once

#include "game/screens/home/room/script_host.h"
#include "game/screens/member/model/model_viewer.h"

namespace Live {
class Profile3DScriptManager : public ScriptHost, public VX::IOnDeactiveEnd {
  FIELDS_OF(Profile3DScriptManager, ScriptHost, viewer_, camera_)

 public:
  // To a tap at this place of the screen. False: it does not meet her, or she still answers the one before.
  bool React(vec2 pixels) { return camera_->DepartureRayAndHitAction(pixels); }
  void Awake() override;
  void Update() override;
  Task OnDeactiveEnd() override;

 private:
  Ref<CharacterUnit> Speaker() const override { return viewer_->Unit(); }
  void OnHitAction(BodyTouch part);
  Ref<ModelViewer> viewer_;
  Ref<HomeCamera> camera_;
  int scriptOf_ = 0;  // whose script is here, or on its way
  bool isReady_ = false;
  int bodyTouchCount_ = 0;
};
}  // namespace Live
