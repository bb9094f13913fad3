#include "game/stage/effects/effect_controller.h"

namespace Live::Effect {
REGISTER(EffectController)

void EffectController::Awake() {
  for (const Ref<GameObject>& child : Object()->Children())
    if (child->name.starts_with("confetti_")) confetti_.push_back(child->Get<ConfettiEffect>());
}

static void Destroy(std::vector<Ref<ConfettiEffect>>& effects) {
  for (const Ref<ConfettiEffect>& one : std::exchange(effects, {}))
    if (one) one->Object()->Destroy();
}
void EffectController::Destroy() {
  Effect::Destroy(confetti_);
  Effect::Destroy(cannons_);
}

void EffectController::SetStage(const GameObject& stage) {
  Effect::Destroy(cannons_);
  const Ref<GameObject> places = stage.GetBelow("cannons");
  if (!places) return;
  for (const bool isTape : {true, false}) {
    std::vector<Ref<GameObject>> its = places->Children();
    std::erase_if(its, [&](const auto& place) { return isTape != (place->name.find("_tape") != std::string::npos); });
    if (its.empty()) continue;
    cannons_.push_back(Copy(isTape ? cannonTape_ : cannonPaper_, Object()));
    cannons_.back()->bones = std::move(its);
    cannons_.back()->Object()->SetActive(true);
  }
}

std::vector<Ref<ConfettiEffect>> EffectController::All() const {
  std::vector<Ref<ConfettiEffect>> all = confetti_;
  all.insert(all.end(), cannons_.begin(), cannons_.end());
  return all;
}

void EffectController::PlayConfetti(std::string_view name, double since) {
  for (const Ref<ConfettiEffect>& one : confetti_)
    if (one->Object()->name == name) one->Play(since);
}
void EffectController::StopConfetti(double since) {
  for (const Ref<ConfettiEffect>& one : confetti_) one->Stop(since);
}
void EffectController::PlayCannon(double since) {
  for (const Ref<ConfettiEffect>& one : cannons_) one->Play(since);
}
void EffectController::OnUpdate(double seconds) {
  for (const Ref<ConfettiEffect>& one : confetti_) one->OnUpdate(seconds);
  for (const Ref<ConfettiEffect>& one : cannons_) one->OnUpdate(seconds);
}
void EffectController::PlayAll(double since) {
  for (const Ref<ConfettiEffect>& one : All()) one->Play(since);
}
void EffectController::StopAll() {
  for (const Ref<ConfettiEffect>& one : All()) one->Clear();
}
void EffectController::StopPlayingEffect() {
  for (const Ref<ConfettiEffect>& one : All()) one->isHidden = true;
}
void EffectController::PlayStoppedEffect() {
  for (const Ref<ConfettiEffect>& one : All()) one->isHidden = false;
}
void EffectController::SetParticleRate(float percent) {
  for (const Ref<ConfettiEffect>& one : All()) one->rate = Clamp01(percent / 100);
}
}  // namespace Live::Effect
