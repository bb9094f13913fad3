// The address of the pages that help the player, in his language.
#include "engine/machine.h"
#include "game/data/session/network_setting.h"

namespace Live {
ACTION(LIVE_SupportAction_GetHelpUrl, std::string& url) { url = NetworkSetting::HelpUrl(); }
}  // namespace Live
