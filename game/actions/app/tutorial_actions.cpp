// Actions of state machines for the lessons of new players.
#include "engine/machine.h"
#include "engine/world.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/film/movie_action.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/songs/tap_timing_popup.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/screen_data.h"
#include "game/data/session/session.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/live/tap_timing_adjuster.h"
#include "game/live/tutorial_note_manager.h"
#include "game/resources/file_manager.h"

namespace Live {
using InGame::TapTimingAdjuster;
using InGame::TutorialNoteManager;

// ---- how far the player is

ACTION(LIVE_TutorialAction_GetTutorialAction, int& tutorialStep) { tutorialStep = TutorialUtility::Step(); }
ACTION(LIVE_TutorialAction_GetIsTutorialCompleteAction, bool& isTutorial) {
  isTutorial = TutorialUtility::IsTutorialComplete();
}
ACTION(LIVE_TutorialAction_GetBeforeSceneNameAction, std::string& sceneName) {
  // Without held settings the output becomes an empty string, so no scene name from an earlier
  // call stays in the machine's variable.
  const auto& held = Session<std::optional<TmpHoldSettingData>>();
  sceneName = held ? held->SettingSceneName : "";
}

// The unit is a million bytes and one decimal is kept: 12,340,000 bytes become "12.3", and an
// empty list becomes "0.0". The sum has 64 bits, so a total beyond 2 GB does not overflow.
static std::string SizeOf(const std::vector<LIVE_ServerAssetData>& files) {
  int64_t bytes = 0;
  for (const LIVE_ServerAssetData& file : files) bytes += file.size;
  return Format("{0:F1}", double(bytes) / 1e6);
}
ACTION(LIVE_TutorialAction_GetFirstDownLoadDataSizeAction, std::string& fileSize) {
  // Here the text carries its unit. The tutorial's size below is the bare number, so whatever
  // shows that one has to add the unit itself.
  fileSize = SizeOf(ServerFileManager::Instance()->GetFirstDataList()) + "MB";
}
ACTION(LIVE_TutorialAction_GetTutorialDownLoadDataSizeAction, std::string& fileSize) {
  fileSize = SizeOf(ServerFileManager::Instance()->GetTutorialDataList());
}

// ---- steps that the server has to know. A refused call leads to the title.

static Task StartLive(std::function<void()> done) {
  // Two calls in a row, and `done` runs only if both called back. After a refusal of either one it
  // is not run, and the waiting action does not finish through it.
  const Ref<ApiCallManager> api = ApiCallManager::Instance();
  bool isDone = false;
  // The callback writes to `isDone` by reference. That works because the variable lives in the
  // coroutine's frame, which stays while the call is awaited.
  co_await api->TutorialStepLivePlaySetting([&](const auto&) { isDone = true; });
  // Reads the flag and resets it in one step. Without the reset, a refused second call would still
  // find the true of the first one, and `done` would run.
  if (!std::exchange(isDone, false)) co_return;
  co_await api->TutorialLivePlay([&](const auto&) { isDone = true; });
  if (isDone) done();
}
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialLiveStartAction) {
  StartTask(StartLive([this] { Finish(); }));
}
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialEvolveStoryAction) {
  // The action ends in the callback and not when this body returns, so the machine stays in its
  // state until the answer is there.
  StartTask(ApiCallManager::Instance()->TutorialStepLivePlay([this](const auto&) { Finish(); }));
}
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialStepEvolveAction) {
  StartTask(ApiCallManager::Instance()->TutorialLiveStepEvolve([this](const auto&) { Finish(); }));
}

// ---- the name

ACTION(LIVE_TutorialAction_GetInputNameAction, std::string& inputName) {
  inputName = DataManager::Instance()->PlayerName();
}
ACTION(LIVE_TutorialAction_TutorialRandomNameAction, std::string& randomName) {
  randomName = TutorialUtility::GetRandomName();
}
ACTION(LIVE_TutorialAction_TutorialSetRandomNameAction) { TutorialUtility::LoadRandomNameCsv(); }
// The story in which the name is entered leads on by itself.
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialInputNameADVAction) {}
// `isSuccess` is 1 when the server accepts the name. Only then it is the player's.
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialInputNameAction, const std::string& inputName, Out<int> isSuccess) {
  // This only asks about the name and stores nothing. `isSuccess` is an Out that is copied into
  // the callback, which lets it be written after this body has returned.
  StartTask(ApiCallManager::Instance()->TutorialValidateName(
      inputName, [=, this](const Api::ResponseTutorialValidateName& answer) {
        // An answer without a status counts as 0, like a refusal. The action finishes in both
        // cases, so the machine has to look at `isSuccess` before it goes on.
        isSuccess = answer.Status.value_or(0);
        Finish();
      }));
}
STAYING_ACTION(LIVE_TutorialAction_CallApiTutorialStepNameAction, const std::string& inputName, Out<int> isSuccess) {
  // The callback keeps its own copy of the name, because `inputName` is a reference and the answer
  // comes later.
  StartTask(ApiCallManager::Instance()->TutorialLiveStepName(
      inputName, [=, this, name = inputName](const Api::ResponseTutorialStepName& answer) {
        isSuccess = answer.Status.value_or(0);
        // A missing status does not equal 1, so the former name stays. The name is set before
        // Finish, so that a following state which reads the player's name gets the new one.
        if (answer.Status == 1) DataManager::Instance()->SetPlayerName(name);
        Finish();
      }));
}

// ---- demonstrations

ACTION(LIVE_TutorialAction_TutorialTapTimingSampleStartAction) {
  TapTimingAdjuster::Instance()->StartAdjuster(TapTimingAdjuster::AdjustType::Sound, true);
}
ACTION(LIVE_TutorialAction_TutorialTapTimingSampleEndAction) { TapTimingAdjuster::RemoveInstance(); }
// Has the same effect as the action below. Both names remove the note manager.
ACTION(LIVE_TutorialAction_TutorialEvolveSceneAction) { TutorialNoteManager::RemoveInstance(); }
ACTION(LIVE_TutorialAction_TutorialNoteManagerRemoveAction) { TutorialNoteManager::RemoveInstance(); }

// The player is asked whether to skip the lessons, and nothing is heard behind the question. A lesson that goes on has
// to begin anew: its machine receives "RestartNoteAction".
ACTION(LIVE_TutorialAction_OpenTutorialSkipPopupAction) {
  // The popup need not be open; then there is nothing to stop. It is only stopped and can be
  // started again, whereas the two managers below are removed altogether.
  if (const Ref<TapTimingPopup> test = World::Find<TapTimingPopup>()) test->StopProcess();
  TutorialNoteManager::RemoveInstance();
  TapTimingAdjuster::RemoveInstance();
}
ACTION(LIVE_TutorialAction_RestartNoteAction) {
  // The broadcast reaches machines. The popup was stopped by a direct call, so it is also started
  // by one, if it is still there.
  Machine::Broadcast("RestartNoteAction");
  if (const Ref<TapTimingPopup> test = World::Find<TapTimingPopup>()) test->StartProcess();
}

// ---- the first live

ACTION(LIVE_TutorialAction_TutorialInGameChangeSceneAction) {
  // The type of the live is set only when the preparation succeeded. After a failure this action
  // leaves the session's parameters alone.
  if (SettingUtility::PrepareTestPlay()) Session<InGameLiveParameter>().InGameType = InGameType::TutorialLive;
}
// The name of the quality with which it is shown.
ACTION(LIVE_TutorialAction_TutorialSetLivePerformanceLevelTextAction, std::string& LivePerformanceLevelText) {
  using enum GameConst::DanceModeSpec;
  const GameConst::DanceModeSpec level = LocalDataManager::Settings().livePerformanceLevel;
  // The text's number is an offset plus the level's value, so a level of value 1 reads
  // "WRD80002099". The order of the enum therefore has to match the order of the texts. A level
  // outside Low2D to High3D leaves the variable as it was.
  if (level >= Low2D && level <= High3D) LivePerformanceLevelText = TextOf(Format("WRD{0}", 80002098 + int(level)));
}
}  // namespace Live
