// Makes a floor a mirror, from quality 2 on. The component is on the object of the floor, whose upward direction is
// that of the mirror. The shader "floor" shows the picture.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class ReflectionPlane : public Component {
  FIELDS_OF(ReflectionPlane, Component)

 public:
  void Start() override;
  void Update() override;
  void OnDisable() override;
};
}  // namespace Live
