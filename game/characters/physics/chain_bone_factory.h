// Makes the bones of a character's part.
#pragma once

#include "game/characters/physics/chain_bone.h"
#include "game/characters/physics/chain_bone_parameters.h"

namespace Live {
struct ModelRoots {
  Ref<GameObject> body, head;  // the hips, and the neck of the model with the head
};
quat ToRotation(const vec4& xyzw);  // as files have it; of any length
using ChainBones = std::vector<Ref<ChainBone>>;

// Makes the strands of the files. Bones that a model lacks are left out, or made where the files tell their place. A
// thing by itself is both roots.
ChainBones CreateChainBones(const ModelRoots& roots, const ChainBoneParameters& parameters);
// A skirt without files: the children of the hips that the old names of skirt bones fit, in their order around her.
ChainBones FindSkirtBones(const ModelRoots& roots);
}  // namespace Live
