// The first screen of a new device: advice for safe playing, and the makers of the game. Then comes the title.
#pragma once

#include "engine/canvas.h"
#include "game/app/flow/ui_scene.h"

namespace Live {
class CorpolateLogoScene : public UIScene {
  FIELDS_OF(CorpolateLogoScene, UIScene, initialWaitTime, fadeInTime, logoIntervalTime, readWaitTime, fadeOutTime,
            skipTime, alertMessage_, logos_, field_)

 public:
  float initialWaitTime = 1.2f, fadeInTime = 0.5f, logoIntervalTime = 0.5f, readWaitTime = 2, fadeOutTime = 0.6f;
  float skipTime = 0.05f;  // a touch ends the logos sooner

  void Awake() override;
  Task OnActiveEnd() override;
  static bool IsDue();  // until it has been seen once

 private:
  void Skip();
  void GotoNextScene();
  Task Show(Ref<Group> group, float wait);

  Ref<Group> alertMessage_, logos_;
  Ref<Button> field_;
  TaskHandle showing_;
  bool enableSkip_ = false;
};
}  // namespace Live
