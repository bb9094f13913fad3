#include "game/characters/character_unit.h"

#include "engine/frame.h"
#include "engine/renderer.h"
#include "game/characters/facial/facial_changer.h"

namespace Live {
REGISTER(CharacterUnit)

void CharacterUnit::Awake() {
  homeLipsync_.CrossFade = [this](std::string_view lip, float seconds) { CrossFadeFacialAnimation(lip, seconds); };
}
void CharacterUnit::Update() {
  CharacterMotion::Update();
  homeLipsync_.Update(Now.delta);
}
void CharacterUnit::EndTalking() {
  homeLipsync_.End(facialChanger ? std::exchange(facialChanger->facialPresetLip, {}) : "");
}
void CharacterUnit::SetLipsyncTask(HomeLipsyncController::LipsyncType type,
                                   HomeLipsyncController::LipsyncStrength strength, float delay) {
  homeLipsyncTask_.Stop();
  homeLipsync_.SetMood(type);
  homeLipsyncTask_ = StartTask([=, this]() -> Task {
    if (delay > 0) co_await Seconds(delay);
    homeLipsync_.SetLips(type, strength);
  });
}

void CharacterUnit::SetVisible(bool isVisible) {
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  for (const Ref<Renderer>& renderer : renderers)
    if (renderer) renderer->isVisible = isVisible;
}
void CharacterUnit::ShowAmbientColor(const Color& color) {
  ambientColor_ = color;
  for (const Ref<Renderer>& renderer : renderers)
    for (size_t i = 0; renderer && i < renderer->materials.size(); ++i)
      renderer->OwnMaterial(int(i)).Set("_Ambient", vec4(vec3(color), 1));
}
void CharacterUnit::SetAmbientColor(const Color& color, float seconds, int ease) {
  ambientColorTween_.Stop();
  const auto show = [this, from = ambientColor_, color](float share) {
    ShowAmbientColor(from + (color - from) * share);
  };
  ambientColorTween_ = Animate(body, 0, 1, seconds, show, EaseOf(ease));
}

void CharacterUnit::Cleanup() {
  ambientColor_ = kWhite;
  homeLipsyncTask_.Stop();
  homeLipsync_.Reset();
  SetVisible(true);
  CharacterMotion::Cleanup();
}
}  // namespace Live
