// One of the five on the home screen: touched, she hops and wants to say something.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"

namespace Live {
using namespace engine;

class Member : public Widget {
  FIELDS_OF(Member, Widget, person, usualFace, speech, isLeftOfSpeech, body_, face_)

 public:
  int person = 0, usualFace = 2;
  vec2 speech{0};  // where her words stand
  bool isLeftOfSpeech = true;
  Event<> Tapped;

  void OnClick(const Touch&) override { Tapped(); }
  bool TakesDrag(vec2) override { return false; }
  void Look(int face);  // 1 to 12, as stories count them
  void Hop();

 private:
  Ref<GameObject> body_;
  Ref<Image> face_;
  Tween hop_;
};
}  // namespace Live
