// The templates of popups that screens of several areas open.
#pragma once

namespace Live::PopupObjectHold {
inline constexpr const char *commonPopup = "dialogs/common", *missionClearPopup = "dialogs/missions-cleared",
                            *gachaConfirmCostPopup = "dialogs/gacha-cost",
                            *cardHaveBorderLimitPopup = "dialogs/card-room",
                            *commonStoryBonusPopup = "dialogs/story-reward";
}  // namespace Live::PopupObjectHold
