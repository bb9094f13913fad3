// Shows how much the player has of something, and counts up or down when that changes. It has its number in a Counter
// below it.
#pragma once

#include "engine/object.h"
#include "game/app/flow/scene_name.h"
#include "game/framework/words.h"
#include "game/ui/counter.h"

namespace Live {
enum class PurseKind { Stamina, Coin, Money, FriendPoint, ExchangePoint };
NAMES(PurseKind, Stamina, Coin, Money, FriendPoint, ExchangePoint)

class Purse : public Component {
  FIELDS_OF(Purse, Component, shows, scene, more_)

 public:
  PurseKind shows = PurseKind::Coin;
  SceneName scene;  // where the player gets more; none: the plus is hidden
  void Awake() override;
  void Update() override;

 private:
  Ref<GameObject> more_;
  Ref<Ui::Counter> counter_;
  bool isKnown_ = false;
  int most_ = -1;  // stamina
};
}  // namespace Live
