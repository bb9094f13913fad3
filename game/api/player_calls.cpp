// Endpoints of the player, the home screen, the tutorial and the tips.
#include "game/api/api_call_manager.h"
#include "game/api/quorvin_manager.h"
#include "game/api/records/home.h"
#include "game/api/records/player.h"
#include "game/api/records/tips.h"
#include "game/api/records/title.h"
#include "game/api/records/tutorial.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/settings/region_const.h"
#include "game/framework/crypt/key_system.h"

namespace Live {
using namespace Api;
static constexpr int kRegion = int(RegionConst::DefaultRegionType);

// ---- start-up

// The same at each registration.
static std::string MakeOrGetDeviceId() {
  using namespace VX::Common;
  const KeySystemBindString stored = KeySystem::Get(NetworkSetting::DeviceIdKey);
  if (stored.errorCode == KeySystemErrorCode::None && stored.result) return *stored.result;
  const std::string id = QuorvinManager::CreateUUID();
  KeySystem::Set(NetworkSetting::DeviceIdKey, id);
  return id;
}

Task ApiCallManager::PlayerNativeToken(OnAnswer<ResponsePlayerNativeToken> finishCallback) {
  return CallTask({RequestPlayerNativeToken{kRegion}, finishCallback}, nullptr, Refused::ToTitle);
}
Task ApiCallManager::PlayerRegister(OnAnswer<ResponsePlayerRegister> finishCallback) {
  const auto session = DataManager::Instance();
  const RequestPlayerRegister request{.Region = kRegion,
                                      .NativeSessionId = session->NativeSessionId,
                                      .SystemInformation = ToJson(SystemInformation()),
                                      .TerminalId = session->IDFV,
                                      .DeviceId = MakeOrGetDeviceId()};
  const auto keep = [=](const ResponsePlayerRegister& answer) {
    DataManager::Instance()->ApiResponseContainer.ResponsePlayerRegister = answer;
    if (finishCallback) finishCallback(answer);
  };
  co_await CallTask({request, keep}, nullptr, Refused::ToTitle);
}
Task ApiCallManager::HomeLogin() {
  const auto keep = [](const ResponseHomeLogin& answer) {
    DataManager::Instance()->ApiResponseContainer.ResponseHomeLogin = answer;
    DataManager::Instance()->EventPrepareData.SetData(answer);
  };
  return CallTask({RequestHomeLogin{}, keep}, nullptr, Refused::ToTitle);
}
Task ApiCallManager::PlayerMigrateCheck(OnAnswer<ResponsePlayerMigrateCheck> finishCallback) {
  co_await CallTask({RequestPlayerMigrateCheck{kRegion, DataManager::Instance()->NativeSessionId}, finishCallback});
}

// ---- player, home screen and tips

Task ApiCallManager::HomeAccess(OnAnswer<ResponseHomeAccess> finishCallback) {
  return CallTask({RequestHomeAccess{}, [=](const ResponseHomeAccess& answer) {
                     DataManager::Instance()->EventPrepareData.SetData(answer);
                     if (finishCallback) finishCallback(answer);
                   }});
}
Task ApiCallManager::PlayerPlayData(OnAnswer<ResponsePlayerPlayData> complete) {
  return CallTask({RequestPlayerPlayData{}, complete});
}
Task ApiCallManager::PlayerUpdateIntro(std::string introduction, OnAnswer<ResponsePlayerUpdateIntro> finishCallback,
                                       OnError errorCallback) {
  return CallTask({RequestPlayerUpdateIntro{introduction}, finishCallback}, errorCallback);
}
Task ApiCallManager::PlayerUpdateName(std::string name, OnAnswer<ResponsePlayerUpdateName> finishCallback,
                                      OnError errorCallback) {
  return CallTask({RequestPlayerUpdateName{name}, finishCallback}, errorCallback);
}
Task ApiCallManager::PlayerTitleUpdate(int titleId, OnAnswer<ResponseTitleUpdate> finishCallback) {
  return CallTask({RequestTitleUpdate{titleId}, finishCallback});
}
Task ApiCallManager::AcquiredPlayerTitleList(int cursorTitleId, int getTitleMaxListCount,
                                             std::function<void(const Ids&)> finishCallback) {
  const auto titles = std::make_shared<Ids>();
  co_await CallTask({RequestTitleList{getTitleMaxListCount, cursorTitleId},
                     [=](const ResponseTitleList& answer) { *titles = answer.PlayerTitleIdList.value_or(Ids()); }});
  if (finishCallback) finishCallback(*titles);
}
Task ApiCallManager::TipsStatus(OnAnswer<ResponseTipsStatus> complete) {
  return CallTask({RequestTipsStatus{}, complete});
}
Task ApiCallManager::TipsList(OnAnswer<ResponseTipsList> complete) { return CallTask({RequestTipsList{}, complete}); }

// ---- tutorial

Task ApiCallManager::TutorialStepStart(OnAnswer<ResponseTutorialStepStart> finishCallback) {
  return CallTask({RequestTutorialStepStart{}, finishCallback});
}
Task ApiCallManager::TutorialStepOpeningDownload(OnAnswer<ResponseTutorialStepOpeningDownload> finishCallback) {
  return CallTask({RequestTutorialStepOpeningDownload{}, finishCallback});
}
Task ApiCallManager::TutorialStepOpeningStory(OnAnswer<ResponseTutorialStepOpeningStory> finishCallback) {
  return CallTask({RequestTutorialStepOpeningStory{}, finishCallback});
}
Task ApiCallManager::TutorialStepLivePlaySetting(OnAnswer<ResponseTutorialStepLiveplaySetting> finishCallback) {
  return CallTask({RequestTutorialStepLiveplaySetting{}, finishCallback});
}
Task ApiCallManager::TutorialLivePlay(OnAnswer<ResponseTutorialLivePlay> finishCallback) {
  return CallTask({RequestTutorialLivePlay{}, finishCallback});
}
Task ApiCallManager::TutorialStepLivePlay(OnAnswer<ResponseTutorialStepLiveplay> finishCallback) {
  return CallTask({RequestTutorialStepLiveplay{}, finishCallback});
}
Task ApiCallManager::TutorialLiveStepEvolveStory(OnAnswer<ResponseTutorialStepEvolveStory> finishCallback) {
  return CallTask({RequestTutorialStepEvolveStory{}, finishCallback});
}
Task ApiCallManager::TutorialLiveStepEvolve(OnAnswer<ResponseTutorialStepEvolve> finishCallback) {
  return CallTask({RequestTutorialStepEvolve{}, finishCallback});
}
Task ApiCallManager::TutorialValidateName(std::string inputName,
                                          OnAnswer<ResponseTutorialValidateName> finishCallback) {
  return CallTask({RequestTutorialValidateName{inputName}, finishCallback});
}
Task ApiCallManager::TutorialLiveStepName(std::string inputName, OnAnswer<ResponseTutorialStepName> finishCallback) {
  return CallTask({RequestTutorialStepName{inputName}, finishCallback});
}
Task ApiCallManager::TutorialStepEnd(OnAnswer<ResponseTutorialStepEnd> finishCallback) {
  return CallTask({RequestTutorialStepEnd{}, finishCallback});
}
}  // namespace Live
