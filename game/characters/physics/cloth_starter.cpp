#include "game/characters/physics/cloth_starter.h"

#include "game/characters/physics/cloth_bones.h"

namespace Live {
REGISTER(ClothStarter)

void ClothStarter::OnEnable() {
  DisableCloth();
  StartTask(StartCloth());
}

void ClothStarter::Switch(bool isOn) {
  for (const Ref<ClothBones>& cloth : Object()->GetAllBelow<ClothBones>(Search::All)) cloth->SetClothEnable(isOn);
}
void ClothStarter::DisableCloth() {
  Switch(false);
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->speed = 0;
}
Task ClothStarter::StartCloth() {
  co_await Seconds(0.1f);
  Switch(true);
  co_await Seconds(motionStartTime_);
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->speed = 1;
}
}  // namespace Live
