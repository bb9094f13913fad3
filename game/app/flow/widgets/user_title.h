// Shows the player's title on the picture beside it. LIVE_UserTitleRefresh shows a new one.
#pragma once

#include "game/app/flow/instant_behaviour.h"

namespace Live {
class UserTitle : public UIInstantBehaviour<UserTitle> {
  FIELDS_OF(UserTitle, UIInstantBehaviour<UserTitle>)

 public:
  void Start() override { Refresh(); }
  void Refresh() override;
};
}  // namespace Live
