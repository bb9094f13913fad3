#include "game/characters/character_unit.h"

#include "engine/renderer.h"

namespace Live {
REGISTER(CharacterUnit)

void CharacterUnit::SetVisible(bool isVisible) {
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  for (const Ref<Renderer>& renderer : Object()->GetAllBelow<Renderer>(Search::All)) renderer->isVisible = isVisible;
}
void CharacterUnit::Cleanup() {
  SetVisible(true);
  CharacterMotion::Cleanup();
}
}  // namespace Live
