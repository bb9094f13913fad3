// Draws five little lines where a finger touches the screen, and one that follows it. A live has effects of its own.
#pragma once

#include "engine/stroke.h"
#include "engine/tween.h"
#include "game/framework/singleton.h"

namespace Live {
class TapEffect : public Component {
  FIELDS_OF(TapEffect, Component, lines_, trail_)

 public:
  double effectStartTime = 0;
  void Touch(const vec2& place);
  void Follow(const vec2& place);
  void Update() override;

 private:
  std::vector<Ref<Stroke>> lines_;
  Ref<Stroke> trail_;           // through the last places of the finger
  std::vector<double> passed_;  // when it was there
};

class TapEffectManager final : public VX::SingletonBehaviour<TapEffectManager> {
  FIELDS_OF(TapEffectManager, VX::SingletonBehaviour<TapEffectManager>, effectContainerList_)

 public:
  bool TapEffectEnable() const { return isEnabled_; }
  void SetTapEffectEnable(bool isEnabled);
  void Update() override;

 protected:
  std::string PrefabPath() const override { return "singleton/tap_effect_manager"; }

 private:
  std::vector<Ref<TapEffect>> effectContainerList_;  // the one that was used longest ago is next
  Ref<TapEffect> current_;
  bool isEnabled_ = true;
};
}  // namespace Live
