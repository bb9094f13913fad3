// Holds a figure still while her cloth begins to hang: it sits on the object with the animator, in a template.
#pragma once

#include "engine/animator.h"
#include "game/framework/words.h"

namespace Live {
class ClothStarter : public Component {
  FIELDS_OF(ClothStarter, Component, motionStartTime_)

 public:
  void OnEnable() override;
  void OnDisable() override { DisableCloth(); }
  void DisableCloth();  // she stands still, without cloth
  Task StartCloth();    // the cloth comes back at once, and she moves after the time

 private:
  void Switch(bool isOn);
  float motionStartTime_ = 2;
};
}  // namespace Live
