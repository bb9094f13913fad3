#include "game/stage/stage_events.h"

#include "game/characters/ik/ik_event.h"
#include "game/characters/physics/swing_events.h"

namespace Live {
const engine::Table* MembersOf(EventType kind) {
  using enum EventType;
  using engine::TableOf;
  switch (kind) {
    case StageLight: return &TableOf<LightEvent>();
    case CharacterLight: return &TableOf<CharacterLightEvent>();
    case StageColor: return &TableOf<ColorEvent>();
    case Dof: return &TableOf<DofEvent>();
    case Diffusion: return &TableOf<DiffusionEvent>();
    case Psyllium: return &TableOf<SticksEvent>();
    case UvAnimation: return &TableOf<SpeedEvent>();
    case BackScreen: return &TableOf<ScreenEvent>();
    case IK:
    case NeckIk: return &TableOf<IKEvent>();
    case Appeal: return &TableOf<AppealEvent>();
    case Miss: return &TableOf<MissEvent>();
    case SunShaft: return &TableOf<ShaftEvent>();
    case Confetti: return &TableOf<ConfettiEvent>();
    case SongWords: return &TableOf<SongWordsEvent>();
    case Mic: return &TableOf<MicEvent>();
    case Result: return &TableOf<ResultEvent>();
    case StageEffectAnimatorController: return &TableOf<AnimatorEvent>();
    default: return MembersOfSwing(kind);
  }
}
}  // namespace Live
