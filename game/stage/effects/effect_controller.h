// The paper of a stage: confetti from above, and the shots of cannons. Times are seconds in the song.
#pragma once

#include "game/stage/effects/confetti_effect.h"

namespace Live::Effect {
class EffectController : public Component {
  FIELDS_OF(EffectController, Component, cannonTape_, cannonPaper_)

 public:
  void SetStage(const GameObject& stage);  // loads the cannons that stand there
  // All effects of this name, like "confetti_a". An unknown name plays nothing.
  void PlayConfetti(std::string_view name, double since);
  void StopConfetti(double since);
  void PlayCannon(double since);
  void OnUpdate(double seconds);
  void PlayAll(double since);
  void StopAll();            // clears the air
  void Destroy();            // all effects, for good
  void StopPlayingEffect();  // hides the running effects during an appeal
  void PlayStoppedEffect();  // shows it again
  void SetParticleRate(float percent);
  void Awake() override;

 private:
  std::vector<Ref<ConfettiEffect>> All() const;
  std::vector<Ref<ConfettiEffect>> confetti_, cannons_;
  Ref<ConfettiEffect> cannonTape_, cannonPaper_;  // for cannons with "tape" in their names, and for all others
};
}  // namespace Live::Effect
