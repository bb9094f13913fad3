#include "game/characters/character_unit.h"

#include "engine/renderer.h"

namespace Live {
REGISTER(CharacterUnit)

void CharacterUnit::SetVisible(bool isVisible) {
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  for (const Ref<Renderer>& renderer : Object()->GetAllBelow<Renderer>(Search::All)) renderer->isVisible = isVisible;
}
void CharacterUnit::ShowAmbientColor(const Color& color) {
  ambientColor_ = color;
  for (const Ref<Renderer>& renderer : Object()->GetAllBelow<Renderer>(Search::All))
    for (size_t i = 0; i < renderer->materials.size(); ++i)
      renderer->OwnMaterial(int(i)).Set("_Ambient", vec4(vec3(color), 1));
}
void CharacterUnit::SetAmbientColor(const Color& color, float seconds, int ease) {
  constexpr int last = int(Ease::InOutBounce);
  ambientColorTween_.Stop();
  const auto show = [this, from = ambientColor_, color](float share) {
    ShowAmbientColor(from + (color - from) * share);
  };
  ambientColorTween_ = Animate(body, 0, 1, seconds, show, Ease(ease >= 0 && ease <= last ? ease : 0));
}

void CharacterUnit::Cleanup() {
  ambientColor_ = kWhite;
  SetVisible(true);
  CharacterMotion::Cleanup();
}
}  // namespace Live
