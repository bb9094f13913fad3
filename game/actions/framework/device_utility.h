// The device, its screen, the first finger and the clipboard. Main thread only.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/camera.h"
#include "game/framework/words.h"

namespace HXBase::Utility {
// Servers see an Android tablet, because the game uses Android's content.
namespace DeviceUtility {
inline constexpr std::string_view OsIOS = "iOS", OsAndroid = "Android", OsPc = "PC", DeviceTypeIPhone = "iPhone",
                                  DeviceTypeIPad = "iPad", DeviceTypeAndroid = "Android",
                                  DeviceTypeAndroidTablet = "AndroidTablet", DeviceTypePc = "PC";
enum class OS_TYPE { ANY = 0, IOS = 1, ANDROID = 2, PC = 3 };

constexpr bool IsIOS() { return false; }
constexpr bool IsAndroid() { return true; }
constexpr bool IsPC() { return false; }
constexpr bool IsTablet() { return true; }
constexpr std::string_view Os() { return OsAndroid; }
constexpr std::string_view DeviceType() { return DeviceTypeAndroidTablet; }
constexpr OS_TYPE GetOsToInt() { return OS_TYPE::ANDROID; }

std::string OsVersion();  // its first number
std::string Uuid();       // another one each time: 32 hexadecimal digits
std::string GetIpAddress();
std::string GetMACAddress();
std::vector<std::pair<std::string, std::string>> GetDeviceInfo();
std::string GetDeviceInfoToJson();
}  // namespace DeviceUtility

namespace ScreenUtility {
inline vec2 BaseScreenSize{0};  // the screen size of the game's layouts, set at the start
inline float BaseAspectRate() { return BaseScreenSize.x / BaseScreenSize.y; }
inline vec2 TerminalScreenSize() { return ScreenSize(); }
inline float TerminalAspectRate() { return ScreenSize().x / ScreenSize().y; }
}  // namespace ScreenUtility

namespace SocialUtility {
void openMailer(std::string_view address, std::string_view subject, std::string_view body);
// Phones offer other programs that pass a message on. This system has none, so that nothing happens.
inline void openShareWithBrowser(std::string_view /*message*/) {}
inline void openShareMessenger(std::string_view /*message*/) {}
inline void openShareChat(std::string_view /*message*/) {}
}  // namespace SocialUtility
}  // namespace HXBase::Utility

namespace VX::Common::InputUtility {
int GetTouch();           // the phase of the first finger: Touch::Began is 0; 99 without one
vec3 GetTouchPosition();  // in pixels from the bottom left; zero without one
vec3 GetTouchWorldPosition(const Ref<Camera>& camera);
}  // namespace VX::Common::InputUtility

namespace ClipboardPlugin {
void SetClipboardText(std::string_view text);
std::string GetClipboardText();
}  // namespace ClipboardPlugin
