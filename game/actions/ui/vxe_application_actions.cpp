// The program itself.
#include "engine/files.h"
#include "engine/machine.h"
#include "engine/program.h"
#include "game/framework/words.h"

namespace VX {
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
  internetReachability = "ReachableViaLocalAreaNetwork";
  isMobilePlatform = isPlaying = true;
  isConsolePlatform = isEditor = isShowingSplashScreen = isWebPlayer = false;
  platform = "Android";
  systemLanguage = "ChineseTraditional";
  targetFrameRate = Now.rate;
}

ACTION(VXE_ApplicationActions_Quite) { Program::End(); }
// Cancels the end of the program, within the same frame.
ACTION(VXE_ApplicationActions_CancelQuit) { Program::CancelEnd(); }
}  // namespace VX
