#include "game/app/flow/widgets/user_title.h"

#include "game/data/assets/image_utility.h"
#include "game/data/session/player_data.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
REGISTER(UserTitle)

void UserTitle::Refresh() {
  const int title = Player().PlayerInfo.TitleId;
  if (title) ImageUtility::LoadAsset(Object()->Get<VX::VX_ImageCustom>(), ImageUtility::ImageType::title, {title});
}
}  // namespace Live
