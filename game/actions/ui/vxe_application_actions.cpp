// The program itself.
#include <cstdlib>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/machine.h"
#include "engine/program.h"
#include "game/framework/words.h"

namespace VX {
// Of the device, which need not be that of the game: "Japanese".
static std::string SystemLanguage() {
  std::string_view locale;
  for (const char* const name : {"LC_ALL", "LC_MESSAGES", "LANG"})  // the first one counts that is set
    if (const char* const value = std::getenv(name); value && locale.empty()) locale = value;
  constexpr std::pair<std::string_view, const char*> languages[] = {{"ja", "Japanese"},
                                                                    {"zh_CN", "ChineseSimplified"},
                                                                    {"zh_SG", "ChineseSimplified"},
                                                                    {"zh", "ChineseTraditional"},
                                                                    {"en", "English"},
                                                                    {"ko", "Korean"}};
  for (const auto& [begin, language] : languages)
    if (locale.starts_with(begin)) return language;
  return "Unknown";
}

// Content and servers treat the program as the game on a tablet (see DeviceUtility).
ACTION(VXE_ApplicationActions_Get, std::string& applicationVersion, std::string& engineVersion,
       std::string& bundleIdentifier, std::string& dataPath, std::string& persistentDataPath,
       std::string& streamingAssetsPath, std::string& companyName, std::string& installerName, std::string& installMode,
       std::string& internetReachability, bool& isConsolePlatform, bool& isEditor, bool& isMobilePlatform,
       bool& isPlaying, bool& isShowingSplashScreen, bool& isWebPlayer, std::string& platform, std::string& productName,
       std::string& systemLanguage, int& targetFrameRate) {
  applicationVersion = engineVersion = "1.0.0";
  bundleIdentifier = companyName = productName = "gosen";
  dataPath = streamingAssetsPath = Files::BuiltIn("");
  persistentDataPath = Files::Saved("");
  installerName = "";
  installMode = "Store";
  internetReachability = Device::Describe().address.empty() ? "NotReachable" : "ReachableViaLocalAreaNetwork";
  isMobilePlatform = isPlaying = true;
  isConsolePlatform = isEditor = isShowingSplashScreen = isWebPlayer = false;
  platform = "Android";
  systemLanguage = SystemLanguage();
  targetFrameRate = Now.rate;
}

ACTION(VXE_ApplicationActions_Quite) { Program::End(); }
// Cancels the end of the program, within the same frame.
ACTION(VXE_ApplicationActions_CancelQuit) { Program::CancelEnd(); }
}  // namespace VX
