// A member on the home screen. She hops when she is touched, and Home lets her talk.
#pragma once

#include "engine/image.h"
#include "engine/tween.h"

namespace Live {
using namespace engine;

class Member : public Widget {
  FIELDS_OF(Member, Widget, person, usualFace, speech, isLeftOfSpeech, body_, face_)

 public:
  int person = 0, usualFace = 2;
  vec2 speech{0};  // position of her speech bubble
  bool isLeftOfSpeech = true;
  Event<> Tapped;

  void OnClick(const Touch&) override { Tapped(); }
  bool TakesDrag(vec2) override { return false; }
  void Look(int face);  // from 1 to 12, numbered as in stories
  void Hop();

 private:
  Ref<GameObject> body_;
  Ref<Image> face_;
  Tween hop_;
};
}  // namespace Live
