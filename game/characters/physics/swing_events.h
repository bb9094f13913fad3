// Events in the timelines of a song that change how skirts and hair swing.
//
//   if (const auto unit = manager->GetFormationCharacter(TargetOfSwing(event)))
//     PlaySwingEvent(event, *unit->ChainBoneManager_);
#pragma once

#include "game/characters/physics/chain_bone_manager.h"
#include "game/live/data/stage_keys.h"

namespace Live {
int TargetOfSwing(const StageEvent& event);  // the dancer's formation position, 1 to 5; 0: the event is of another kind
void PlaySwingEvent(const StageEvent& event, ChainBoneManager& bones);
const engine::Table* MembersOfSwing(EventType kind);  // those of its events; null: it is another kind
}  // namespace Live
