// The steps that download: the list of files, the master data, and the files that every player needs.
#include <algorithm>

#include "engine/device.h"
#include "engine/files.h"
#include "game/api/api_call_manager.h"
#include "game/api/api_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/loading/download_screens.h"
#include "game/app/startup/device/platform_account_services_manager.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_process.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/master_text.h"
#include "game/data/services/outside_services.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/ui/popup/modal_manager.h"

namespace Live::WakeUpProcess {

// ---- free storage

static constexpr int STORAGE_WARNING_MB = 100;

Task StorageCheck() {
  if (Files::FreeMegabytes() >= STORAGE_WARNING_MB) co_return;
  Answer<> read;
  GameSystem::Instance()->OpenSystemPopup(CommonPopup::Size::Large, CommonPopup::HeaderIcon::Caution,
                                          TextOf("WRD80100056"), TextOf("WRD99990017"),
                                          {{TextOf("WRD80100008"), CommonPopup::ButtonColor::Red, read}});
  co_await read;
  WakeUpManager::Instance()->TransitionTo("TitleScene");
}

// ---- databases

// Tries until the database is up to date, or the player gives up.
static Task Fetch(std::function<Task(std::function<void(VX::DownloadError)>)> bringUpToDate) {
  for (;;) {
    Answer<VX::DownloadError> end;
    co_await bringUpToDate(end);
    const VX::DownloadError error = co_await end;
    if (error.text.empty()) co_return;
    Answer<bool> isAgain;
    GameSystem::Instance()->OpenRetryPopup(error, isAgain);
    if (!co_await isAgain) throw GivenUp(error.text);
  }
}

Task ResourceCheck() {
  const Ref<DataManager> session = DataManager::Instance();
  std::string hash;
  for (const Api::HashData& file : session->ResourceDataHashList)
    if (file.file == ResourceManagerLogic::GetResourceSqliteFileName()) hash = file.hash;
  if (hash.empty()) Fail("resource db file hash not find, Invalid!");
  co_await Fetch([=](std::function<void(VX::DownloadError)> done) {
    return ServerFileManager::Instance()->BringUpToDate(hash, done);
  });

  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  local->localData.playerSaveData.currentResourceDataKey = session->ResourceDataKey;
  local->Save();
  VX::VX_ResourceManager::Instance()->isLoadEnable = true;
}

Task MasterCheck() {
  const Ref<DataManager> session = DataManager::Instance();
  if (session->MasterDataHash.empty()) Fail("the server has named no master data");
  co_await Fetch([hash = session->MasterDataHash](std::function<void(VX::DownloadError)> done) {
    return MasterDataDatabase::BringUpToDate(hash, done);
  });

  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  local->localData.playerSaveData.currentMasterDataKey = session->MasterDataKey;
  local->Save();
  ApiManager::Instance()->isAssetsChangeCheck = true;  // from now on, newer files lead back to the title
}

// ---- files

static int64_t MissingBytes(const std::vector<LIVE_ServerAssetData>& files) {
  int64_t missing = 0;
  for (const LIVE_ServerAssetData& file : files)
    if (!VX::VX_ResourceManager::Instance()->ExistsAsset(file.key)) missing += file.size;
  return missing;
}

// What every player needs, and what has changed since this program came out.
static std::vector<LIVE_ServerAssetData> FirstFiles() {
  const Ref<ServerFileManager> list = ServerFileManager::Instance();
  std::vector<LIVE_ServerAssetData> files = list->GetFirstDataList();
  for (const std::string& key : VX::VX_ResourceManager::Instance()->MissingBuiltIn())
    if (const LIVE_ServerAssetData* const file = list->GetData(key); !file->first) files.push_back(*file);
  return files;
}

static Ref<FirstDownloadScreen> DownloadPage() {
  return GameSystem::Instance()->LoadingManager()->FindScreen<FirstDownloadScreen>();
}

// In front of the tutorial's film there is only a line.
static LoadingType PlaceOfProgress() {
  const auto& movie = Session<TutorialUtility::Movie>();
  return movie.isFirstDownloadStart && !movie.isMovieComplete ? LoadingType::Download : LoadingType::FirstDownload;
}

// Downloads those that are missing.
static Task Download(std::vector<LIVE_ServerAssetData> files, bool leadsToScene = true) {
  DownloadPage()->leadsToScene = leadsToScene;
  std::vector<std::string> keys;
  for (LIVE_ServerAssetData& file : files) keys.push_back(std::move(file.key));
  Answer<bool> isThere;
  GameSystem::Instance()->LoadingManager()->MultipleDownload(std::move(keys), isThere, PlaceOfProgress);
  if (!co_await isThere) throw GivenUp("files are missing");
}

// The server also knows it of a player whose saved files are lost.
static void RememberTheTutorial() try {
  if (TutorialUtility::Step() == TutorialUtility::TutorialStep_End && !TutorialUtility::IsTutorialComplete())
    TutorialUtility::SaveTutorialComplete();
} catch (...) {
  LogException("the end of the tutorial");
}

// The player chooses the moment of a long download, for it may cost money outside of a Wi-Fi network. New players are
// asked once for all that comes until they are at home.
Task TutorialDownload() {
  const std::vector<LIVE_ServerAssetData> all = FirstFiles();
  RememberTheTutorial();
  const bool isNew = !TutorialUtility::IsTutorialComplete();
  const std::vector<LIVE_ServerAssetData> now = isNew ? ServerFileManager::Instance()->GetTutorialDataList() : all;
  constexpr int64_t shortest = 1 << 20;
  if (const int64_t missing = MissingBytes(all); missing >= shortest && MissingBytes(now)) {
    Answer<bool> isWanted;
    GameSystem::Instance()->OpenDownloadPopup(missing, isWanted);
    if (!co_await isWanted) co_return WakeUpManager::Instance()->TransitionTo("TitleScene");
  }
  const Ref<ApiCallManager> api = ApiCallManager::Instance();
  if (TutorialUtility::Step() == TutorialUtility::TutorialStep_None) co_await api->TutorialStepStart(nullptr);
  co_await Download(now);
  if (TutorialUtility::Step() == TutorialUtility::TutorialStep_Start)
    co_await api->TutorialStepOpeningDownload(nullptr);
  InstallTracker::SendEvent(NetworkSetting::TrackerTutorialEventId());
}

// The player decides whether the game may tell when the energy is full. Unanswered, the question comes again.
static Task AskForNotices() {
  const Ref<FirstDownloadScreen> page = DownloadPage();
  co_await Until([=] { return page->HasArrived() || !page->Object()->IsActive(); });
  Answer<bool> isWanted;
  const std::function<void(bool)> answer = isWanted;
  GameSystem::Instance()->MakePopup()->Open(
      TextOf("WRD70110022"), TextOf("WRD70120017"),
      {{TextOf("WRD80001112"), CommonPopup::ButtonColor::Red, [=] { answer(true); }},
       {TextOf("WRD70120019"), CommonPopup::ButtonColor::Gray, [=] { answer(false); }}});
  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  local->localData.settingData.Set(&SettingData::isNoticeStaminaRecovered, co_await isWanted);
  if (NetworkSetting::UsePush && isWanted.Result())
    PushNotification::Start(
        {NetworkSetting::PushApplicationKey(), NetworkSetting::PushClientKey(), NetworkSetting::PushSenderId()},
        NetworkSetting::UseAnalytics);
  local->Save();
  TutorialUtility::SaveTutorialEndNotificationPopupComplete();
}

// The player may leave the tutorial's film when everything is there.
static Task WaitForMovie() {
  const auto isOver = [] { return Session<TutorialUtility::Movie>().isMovieComplete; };
  Session<TutorialUtility::Movie>().isDrawTouchToStart = !isOver();
  const Ref<VX::VX_UI_ModalManager> modal = VX::VX_UI_ModalManager::Instance();
  modal->SetActiveModal(LIVEModalType::WakeUp, false);
  co_await Until(isOver);
  modal->SetActiveModal(LIVEModalType::WakeUp, true);
}

Task FirstDownload() {
  std::vector<LIVE_ServerAssetData> files = FirstFiles();
  // Where only newer copies of the program's files are missing, the player has just given them up.
  const auto isHere = [](const auto& file) { return VX::VX_ResourceManager::Instance()->AreHere({file.key}); };
  if (!std::ranges::all_of(files, isHere)) co_await Download(std::move(files));
  if (TutorialUtility::Step() == TutorialUtility::TutorialStep_Name) {
    co_await WaitForMovie();
    co_await ApiCallManager::Instance()->TutorialStepEnd(nullptr);
    TutorialUtility::SaveTutorialComplete();
    PlatformAccountServicesManager::Instance()->UnlockAchievement(
        PlatformAccountServicesManager::AchievementIdTutorialComplete);
  }
  if (Device::CanNotify() && !TutorialUtility::IsTutorialEndNotificationPopupComplete()) co_await AskForNotices();
}

Task AllDownload() { return Download(ServerFileManager::Instance()->GetAllDataList(), false); }
}  // namespace Live::WakeUpProcess
