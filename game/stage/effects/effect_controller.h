// The particle effects of a stage: confetti from above, and the paper of the cannons.
#pragma once

#include "engine/renderer.h"

namespace Live::Effect {
using namespace engine;

class EffectController : public Component {
  FIELDS_OF(EffectController, Component, confetti_, cannons_)

 public:
  // `name` is "confetti_a" to "confetti_e". `age` is how many seconds ago it began: the paper is already in the air.
  void PlayConfetti(const std::string& name, double age = 0);
  void StopConfetti();
  void PlayCannon();
  void StopAll();           // clears the air
  void StopPlaingEffect();  // hides what plays, during an appeal
  void PlayStopedEffect();  // shows it again
  void SetParticleRate(float percent);

 private:
  std::vector<Ref<Particles>> All() const;
  std::vector<Ref<Particles>> confetti_;  // the types from "a" on; a missing one is the first
  std::vector<Ref<Particles>> cannons_;
};
}  // namespace Live::Effect
