// An action for the first evolution.
#include "engine/machine.h"
#include "engine/tween.h"
#include "game/framework/words.h"

namespace Live {
// Lets an arrow swing above what the player has to touch.
ACTION(LIVE_TutorialAction_SetTutorialEvolveArrowAnimationAction, Ref<GameObject> arrow) {
  const vec3 above = arrow->localPosition + vec3(0, 20, 0);
  Animate(arrow, arrow->localPosition, above, 0.4f, Ease::Linear).Loop(-1, true);
}
}  // namespace Live
