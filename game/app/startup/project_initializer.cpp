#include "game/app/startup/project_initializer.h"

#include <array>

#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/startup/device/local_push_notice_manager.h"
#include "game/app/startup/device/platform_account_services_manager.h"
#include "game/app/startup/device/tap_effect_manager.h"
#include "game/app/startup/wake_up_process.h"
#include "game/data/master/master_text.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/services/crash_report_manager.h"
#include "game/data/session/data_manager.h"
#include "game/framework/device/permission_manager.h"
#include "game/live/in_game_core.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/sound/sound_system.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
void ProjectInitializer::Initialize() {
  const Ref<CrashReportManager> crashes = CrashReportManager::Instance();
  DataManager::RemoveInstance();
  const Ref<DataManager> session = DataManager::Instance();
  const Ref<VX::VX_ResourceManager> resources = VX::VX_ResourceManager::Instance();
  resources->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  resources->isLoadEnable = false;  // until the list of files is there
  SettingUtility::ApplySettingAll(true);
  SettingUtility::AllDownloadProcess = WakeUpProcess::AllDownload;
  crashes->SetUserId(std::to_string(session->PlayerId()));
  GameSystem::ReportFailures();
  if (std::exchange(LocalDataManager::Instance()->isReset, false)) {
    GameSystem::Instance()->MakePopup()->Tell(TextOf("WRD70010003"), TextOf("Account.Reset"));
  }
  TapEffectManager::Instance();
  LocalPushNoticeManager::Instance();
}

// Exactly these classes outlive the return to the title. The change to it still blocks the screen through the modal
// manager, and a dialog may still close.
static bool IsKept(const VX::SingletonBehaviourBase& manager) {
  static const std::array kept{&typeid(GameSystem),
                               &typeid(GameManager),
                               &typeid(VX::VX_UI_ModalManager),
                               &typeid(VX::VX_UI_PopupManager),
                               &typeid(VX::VX_ResourceManager),
                               &typeid(VX::VX_AssetBundleManager),
                               &typeid(SoundSystem),
                               &typeid(TapEffectManager),
                               &typeid(LocalPushNoticeManager),
                               &typeid(PlatformAccountServicesManager),
                               &typeid(LocalDataManager),
                               &typeid(InGame::InGameCore),
                               &typeid(PermissionManager),
                               &typeid(CrashReportManager)};
  return std::ranges::any_of(kept, [&](const std::type_info* type) { return *type == typeid(manager); });
}

Task ProjectInitializer::Resetask() {
  static bool isFirst = true;
  if (std::exchange(isFirst, false) && !WakeUpManager::Exist()) co_return;  // everything is new
  const auto& managers = VX::SingletonBehaviourBase::SingletonBehaviourList();
  for (size_t i = managers.size(); i-- > 0;)  // one may take others with it
    if (i < managers.size() && managers[i] && !IsKept(*managers[i])) managers[i]->Remove();
  Answer<> unloaded;
  VX::VX_ResourceManager::Instance()->ForceUnloadAll(unloaded);
  co_await unloaded;
  VX::SingletonBase::RemoveAllSingleton();
  LocalDataManager::Instance()->NoticeRebootAfterCacheClear();
  Initialize();
}
}  // namespace Live
