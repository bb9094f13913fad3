// The picture of the player's title. LIVE_UserTitleRefresh shows a new one.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class UserTitle : public UIInstantBehaviour<UserTitle> {
  FIELDS_OF(UserTitle, UIInstantBehaviour<UserTitle>, image_)

 public:
  void Start() override { Refresh(); }
  void Refresh() override;

 private:
  Ref<VX::VX_ImageCustom> image_;
};
}  // namespace Live
