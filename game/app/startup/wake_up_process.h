// The steps of WakeUpManager. Each is a task that ends when the step is complete, and throws an exception when it has
// failed. The clients of the servers report failed calls by themselves, and lead to the title.
#pragma once

#include <array>

#include "game/app/startup/wake_up_manager.h"

namespace Live::Api {
struct ResponsePlayerRegister;
}
namespace Live::WakeUpProcess {
Task NativeToken();
Task Quorvin();
Task GetIDFV();
Task CheckUser();
void TakePlayer(const Api::ResponsePlayerRegister& player);  // the player of this device from now on

Task StorageCheck();
Task ResourceCheck();
Task MasterCheck();
Task LoadConstObjects();
Task AllTimeAssetLoad();
Task InstallTracker();
Task TutorialDownload();
Task SoundInitialize();
Task MessageLoad();
Task DownloadNextLoadingScreen();

Task TutorialTransitionCheck();
Task FirstDownload();
Task Login();
Task GetCollectionCardIdList();
Task RenderSystem();

// Downloads every file of the server, for the settings.
Task AllDownload();

struct Step {
  WakeUpProcessLevel level;
  Task (*run)();
  bool isForPlayers = false;  // left out when a scene is opened by itself
  bool isDownload = false;    // shows its own progress
};
inline constexpr std::array steps{
    Step{WakeUpProcessLevel::NativeToken, NativeToken},
    Step{WakeUpProcessLevel::Quorvin, Quorvin},
    Step{WakeUpProcessLevel::GetIDFV, GetIDFV},
    Step{WakeUpProcessLevel::CheckUser, CheckUser},
    Step{WakeUpProcessLevel::StorageCheck, StorageCheck, true},
    Step{WakeUpProcessLevel::ResourceCheck, ResourceCheck},
    Step{WakeUpProcessLevel::MasterCheck, MasterCheck},
    Step{WakeUpProcessLevel::LoadConstObjects, LoadConstObjects},
    Step{WakeUpProcessLevel::AllTimeAssetLoad, AllTimeAssetLoad, true},
    Step{WakeUpProcessLevel::InstallTracker, InstallTracker, true},
    Step{WakeUpProcessLevel::TutorialDownload, TutorialDownload, true, true},
    Step{WakeUpProcessLevel::SoundInitialize, SoundInitialize},
    Step{WakeUpProcessLevel::LoadMessage, MessageLoad},
    Step{WakeUpProcessLevel::DownloadNextLoadingScreen, DownloadNextLoadingScreen, true},
    Step{WakeUpProcessLevel::TutorialTransitionCheck, TutorialTransitionCheck, true},
    Step{WakeUpProcessLevel::FirstDownload, FirstDownload, true, true},
    Step{WakeUpProcessLevel::Login, Login},
    Step{WakeUpProcessLevel::GetCollectionList, GetCollectionCardIdList},
    Step{WakeUpProcessLevel::RenderSystem, RenderSystem},
};
}  // namespace Live::WakeUpProcess
