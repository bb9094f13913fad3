#include "game/characters/body/character_focus_bone.h"

namespace Live {
REGISTER(CharacterFocusBone)

void CharacterFocusBone::Awake() {
  constexpr const char* names[] = {"Head",      "Neck",       "Spine2",    "Hips",
                                   "Left_Hand", "Right_Hand", "Left_Foot", "Right_Foot"};
  for (size_t i = 0; i < focusBone.size(); ++i) focusBone[i] = Object()->GetBelow(names[i]);
}
}  // namespace Live
