#include "game/actions/framework/device_utility.h"

#include <algorithm>
#include <cctype>

#include "engine/device.h"
#include "engine/http.h"
#include "engine/touch.h"

namespace HXBase::Utility {
static std::string Upper(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::toupper(c); });
  return text;
}

namespace DeviceUtility {
std::string OsVersion() {
  const std::string system = Device::Describe().system, first = system.substr(0, system.find('.'));
  return first.substr(first.rfind(' ') + 1);
}
std::string Uuid() { return Device::NewId(); }
std::string GetIpAddress() {
  const std::string address = Device::Describe().address;
  return address.empty() ? "0.0.0.0" : address;
}
std::string GetMACAddress() {
  const std::string address = Device::Describe().hardwareAddress;
  return address.empty() ? "00-00-00-00-00-00" : Upper(address);
}

std::vector<std::pair<std::string, std::string>> GetDeviceInfo() {
  const Device::Description device = Device::Describe();
  return {{"OS", std::string(Os())},
          {"deviceModel", device.model},
          {"deviceName", device.name},
          {"graphicsDeviceName", device.graphics},
          {"graphicsDeviceVendor", device.graphicsMaker},
          {"processorType", device.processor},
          {"graphicsMemorySize", "0"},  // unknown
          {"systemMemorySize", std::to_string(device.megabytes)}};
}
std::string GetDeviceInfoToJson() {
  std::string text;
  for (const auto& [name, value] : GetDeviceInfo())
    text += (text.empty() ? "{" : ",") + ToJson(name) + ":" + ToJson(value);
  return text + "}";
}
}  // namespace DeviceUtility

void SocialUtility::openMailer(std::string_view address, std::string_view subject, std::string_view body) {
  Device::OpenAddress("mailto:" + Escaped(address) + "?subject=" + Escaped(subject) + "&body=" + Escaped(body));
}
}  // namespace HXBase::Utility

namespace VX::Common::InputUtility {
int GetTouch() { return Touches().empty() ? 99 : int(Touches()[0].phase); }
vec3 GetTouchPosition() { return Touches().empty() ? vec3(0) : vec3(Touches()[0].position, 0); }
vec3 GetTouchWorldPosition(const Ref<Camera>& camera) { return camera->ToWorld(GetTouchPosition()); }
}  // namespace VX::Common::InputUtility

void ClipboardPlugin::SetClipboardText(std::string_view text) { engine::Device::Copy(text); }
std::string ClipboardPlugin::GetClipboardText() { return engine::Device::Copied(); }
