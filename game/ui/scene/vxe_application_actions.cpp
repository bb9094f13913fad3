// Actions that read or control the program itself.
#include "engine/files.h"
#include "engine/machine.h"
#include "engine/program.h"
#include "game/framework/words.h"

namespace VX {
namespace {
// Content and servers treat the program as the game on a tablet (see DeviceUtility).
class VXE_ApplicationActions_Get : public Action {
  FIELDS_OF(VXE_ApplicationActions_Get, Action, applicationVersion, engineVersion, bundleIdentifier, dataPath,
            persistentDataPath, streamingAssetsPath, companyName, installerName, installMode, internetReachability,
            isConsolePlatform, isEditor, isMobilePlatform, isPlaying, isShowingSplashScreen, isWebPlayer, platform,
            productName, systemLanguage, targetFrameRate)
  Out<std::string> applicationVersion, engineVersion, bundleIdentifier, dataPath, persistentDataPath,
      streamingAssetsPath, companyName, installerName, installMode, internetReachability;
  Out<bool> isConsolePlatform, isEditor, isMobilePlatform, isPlaying, isShowingSplashScreen, isWebPlayer;
  Out<std::string> platform, productName, systemLanguage;
  Out<int> targetFrameRate;

  After OnEnter() override {
    applicationVersion = "1.0.0";
    engineVersion = "1.0.0";
    bundleIdentifier = "gosen";
    dataPath = Files::BuiltIn("");
    persistentDataPath = Files::Saved("");
    streamingAssetsPath = Files::BuiltIn("");
    companyName = "gosen";
    installerName = "";
    installMode = "Store";
    internetReachability = "ReachableViaLocalAreaNetwork";
    isConsolePlatform = false;
    isEditor = false;
    isMobilePlatform = true;
    isPlaying = true;
    isShowingSplashScreen = false;
    isWebPlayer = false;
    platform = "Android";
    productName = "gosen";
    systemLanguage = "ChineseTraditional";
    targetFrameRate = Now.rate;
    return Finished;
  }
};
REGISTER(VXE_ApplicationActions_Get)

class VXE_ApplicationActions_Quite : public Action {
  FIELDS_OF(VXE_ApplicationActions_Quite, Action)

  After OnEnter() override {
    Program::End();
    return Finished;
  }
};
REGISTER(VXE_ApplicationActions_Quite)

// Cancels the end of the program, within the same frame.
class VXE_ApplicationActions_CancelQuit : public Action {
  FIELDS_OF(VXE_ApplicationActions_CancelQuit, Action)

  After OnEnter() override {
    Program::CancelEnd();
    return Finished;
  }
};
REGISTER(VXE_ApplicationActions_CancelQuit)
}  // namespace
}  // namespace VX
