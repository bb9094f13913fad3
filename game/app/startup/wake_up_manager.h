// Leads from the title to the game: sessions, files, data and login. The steps run one after the other, and a later
// start goes on behind the last one that was completed.
//
//   WakeUpManager::Instance()->WakeUp(WakeUpProcessLevel::Complete, [] { ... });
//
// A step that throws an exception has failed: the player is told, and returns to the title. A step that throws GivenUp
// has told it already.
#pragma once

#include <stdexcept>

#include "engine/fields.h"
#include "game/framework/singleton.h"

namespace Live {
enum class WakeUpProcessLevel {
  None,
  NativeToken,
  Quorvin,
  GetIDFV,
  CheckUser,
  GamesServicesLogin,
  StorageCheck,
  ResourceCheck,
  MasterCheck,
  LoadConstObjects,
  AllTimeAssetLoad,
  InstallTracker,
  TutorialDownload,
  SoundInitialize,
  LoadMessage,
  DownloadNextLoadingScreen,
  TutorialTransitionCheck,
  FirstDownload,
  PushNotification,
  Login,
  GetCollectionList,
  RenderSystem = 22,
  Complete,
};
NAMES(WakeUpProcessLevel, None, NativeToken, Quorvin, GetIDFV, CheckUser, GamesServicesLogin, StorageCheck,
      ResourceCheck, MasterCheck, LoadConstObjects, AllTimeAssetLoad, InstallTracker, TutorialDownload, SoundInitialize,
      LoadMessage, DownloadNextLoadingScreen, TutorialTransitionCheck, FirstDownload, PushNotification, Login,
      GetCollectionList, RenderSystem, Complete)

struct GivenUp : std::runtime_error {
  using runtime_error::runtime_error;
};

class WakeUpManager final : public VX::SingletonBehaviour<WakeUpManager> {
 public:
  // Runs all steps up to this one that are not complete. When steps are running already, the callback waits for them.
  void WakeUp(WakeUpProcessLevel executeProcess, std::function<void()> endCallback = nullptr);
  // The same without the steps for players: no downloads in advance, no tutorial. For a scene that is opened by
  // itself.
  void LogIn(std::function<void()> endCallback);
  bool IsVisit() const { return isVisit_; }  // whether that was the way in
  void ResetWakeUp();                        // stops, and the next start begins with the first step

  WakeUpProcessLevel NowWakeUpProcessLevel = WakeUpProcessLevel::None;  // the last complete one

  // For steps: the player has to go to this scene first. The start stops here, and the next one repeats the step.
  void TransitionTo(std::string sceneName) { targetTransitionSceneName_ = std::move(sceneName); }

 private:
  Task WakeUpTask(bool isQuick);

  WakeUpProcessLevel limit_ = WakeUpProcessLevel::None;
  bool isVisit_ = false;
  std::vector<std::function<void()>> endCallbacks_;
  std::string targetTransitionSceneName_;
  TaskHandle wakeUpTaskRoutine_;
};
}  // namespace Live
