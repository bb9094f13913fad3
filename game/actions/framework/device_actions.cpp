// The device: its screen, its system and its browser.
#include "engine/device.h"
#include "engine/machine.h"
#include "game/actions/framework/device_utility.h"

namespace VX {
// Opens a page in the browser. It takes no other addresses, for they may come from outside.
ACTION(LIVE_OpenURL, const std::string& url) {
  const bool isPage = url.starts_with("https://") || url.starts_with("http://");
  if (Assert(isPage, "only web pages can be opened")) Device::OpenAddress(url);
}
// In pixels.
ACTION(LIVE_Utility_GetScreenSize, vec2& _size, float& _width, float& _height) {
  _size = ScreenSize();
  _width = _size.x;
  _height = _size.y;
}

// The game uses the content of a phone, so the actions answer like a phone.
ACTION(LIVE_GetAndroidSDKINT, int& SDKINT) { SDKINT = 30; }
enum class PlatformType { Standalone, iOS, Android };
NAMES(PlatformType, Standalone, iOS, Android)
ACTION(LIVE_GetPlatformType, PlatformType& _platformType) { _platformType = PlatformType::Android; }
}  // namespace VX
