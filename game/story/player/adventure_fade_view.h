// The colored field in front of pictures and characters. It darkens the stage for narrations and titles, and covers it
// between scenes of a story. Only one fade runs at a time.
#pragma once

#include "engine/image.h"
#include "engine/tween.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/story/script/story_commands.h"

namespace Live {
class AdventureFadeView : public InstantBehaviour<AdventureFadeView> {
  FIELDS_OF(AdventureFadeView, InstantBehaviour<AdventureFadeView>, image_)

 public:
  void Awake() override;  // a story begins in the dark
  float Cover() const { return image_->color.a; }
  Tween Fade(const Color& color, float from, float to, float seconds);
  Tween Dim();  // from the present color
  Tween Undim();
  Tween Blacken();  // for the end
  Tween Flash(bool isRising);

 private:
  void OnFade(const Color& color, FadeType type, float seconds);

  Ref<Image> image_;
  Tween fade_;
};
}  // namespace Live
