#include "game/stage/effects/effect_controller.h"

namespace Live::Effect {
REGISTER(EffectController)

std::vector<Ref<Particles>> EffectController::All() const {
  std::vector<Ref<Particles>> all = confetti_;
  all.insert(all.end(), cannons_.begin(), cannons_.end());
  return all;
}

void EffectController::PlayConfetti(const std::string& name, double) {
  if (confetti_.empty() || name.empty()) return;
  const size_t type = size_t(name.back() - 'a');
  confetti_[type < confetti_.size() ? type : 0]->Play();
}
void EffectController::StopConfetti() {
  for (const Ref<Particles>& one : confetti_) one->Stop();
}
void EffectController::PlayCannon() {
  for (const Ref<Particles>& one : cannons_) one->Play();
}
void EffectController::StopAll() {
  for (const Ref<Particles>& one : All()) one->Stop(true);
}
void EffectController::StopPlaingEffect() {
  for (const Ref<Particles>& one : All()) one->isVisible = false;
}
void EffectController::PlayStopedEffect() {
  for (const Ref<Particles>& one : All()) one->isVisible = true;
}
void EffectController::SetParticleRate(float percent) {
  for (const Ref<Particles>& one : All()) one->rate = percent / 100;
}
}  // namespace Live::Effect
