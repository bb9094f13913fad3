#include "game/app/flow/flow.h"

#include "engine/files.h"
#include "engine/program.h"
#include "engine/touch.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/live/in_game_core.h"
#include "game/resources/resource_manager_logic.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"
#include "game/ui/core_logic.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(Flow)

class Flow::Loader : public VX::VX_UI_SceneLoader {
 public:
  explicit Loader(Flow& flow) : flow_(flow) {}

 protected:
  bool IsBuiltInScene(const std::string& sceneName) const override {
    return sceneName == EmptySceneName() || sceneName == "Master";
  }
  std::string ConvertSceneNameToAssetKey(const std::string& sceneName) const override { return "scene/" + sceneName; }
  Task OnSceneDeactiveLoadingBefore() override {
    flow_.blocker->SetActiveModal(true);
    co_return;
  }
  Task OnSceneDeactiveLoading(Ref<VX::SceneBase>) override { return flow_.Cover(); }
  // The panels of the next scene come in while the lines still run on. Over the empty scene they stay: the player is
  // asked what to do.
  Task OnSceneActiveLoading(Ref<VX::SceneBase> nextScene) override {
    isEmpty_ = nextScene->Object()->GetScene()->name == EmptySceneName() && !flow_.isLeaving_;
    if (!isEmpty_) flow_.StartTask(flow_.Uncover());
    co_return;
  }
  Task OnSceneActiveLoadingAfter() override {
    co_await Until([this] { return isEmpty_ || !flow_.isCovered_; });
    flow_.blocker->SetActiveModal(false);
  }
  void OnSceneFailed(const std::string& sceneName) override {
    if (flow_.isLeaving_) return;
    flow_.Ask([this, sceneName](bool isAgain) {
      if (isAgain) flow_.ChangeScene(sceneName);
    });
  }

 private:
  Flow& flow_;
  bool isEmpty_ = false;
};

void Flow::OnInitialize() {
  loader_ = Own<VX::VX_UI_SceneLoader>(new Loader(*this));
  InGame::InGameCore::ChangeScene = [this](const std::string& scene) {
    ChangeScene(scene == "MusicSelectScene" ? firstScene : scene);
  };
}
void Flow::Start() { StartTask(Open()); }
void Flow::OnFinalize() { InGame::InGameCore::ChangeScene = nullptr; }

Task Flow::Open() {
  co_await Cover();
  isHomeVisible_ = false;
  Answer<bool> isUpToDate;
  BringUpToDate(this, isUpToDate);
  if (co_await isUpToDate) {
    co_await SoundSystem::Manager()->FetchTable();
    co_return ChangeScene(firstScene);
  }
  Ask([this](bool isAgain) {
    if (isAgain) StartTask(Open());
  });
}
void Flow::OnSceneLoaded(Ref<VX::SceneBase> scene, bool isCancel) {
  GameManagerBase::OnSceneLoaded(scene, isCancel);
  if (isCancel) return;
  if (isLeaving_) {
    Program::Report("way", way_);
    scene->Object()->GetScene()->Unload();
    return Remove();
  }
  const std::string& name = scene->Object()->GetScene()->name;
  Program::MarkTouches(name);
  way_ += name + " ";
}

void Flow::Update() {
  if (!answers_.empty() && !failure_) TellFailure();  // also when the scene in which it was told has gone
  if (InGame::InGameCore::Exist()) return;            // a live uses the back key itself
  if (!IsBackPressed() || VX::VX_UI_PopupManager::OnBackKey() || isSceneLoading()) return;
  Live::SoundUtility::PlaySe(Live::SEConst::Cancel);
  VX::CoreLogic::BroadcastEvent("LIVE/Android/Scene/BackKeyAction");
}
void Flow::Ask(std::function<void(bool isAgain)> answer) { answers_.push_back(std::move(answer)); }
bool Flow::ShowError(const std::string&, bool, std::function<void()> retry) {
  if (isLeaving_) return false;
  Ask([retry = std::move(retry)](bool) { retry(); });  // who leaves lets it fail
  return true;
}

void Flow::LetSpeak(Ref<Component> asking, const Live::MasterCard& card, Live::LiveSoundManager::CardVoiceType type) {
  const Ref<Live::LiveSoundManager> sounds = Live::SoundSystem::Manager();
  asking->StartTask(sounds->CheckCardVoiceDownload(
      {card.CardId}, [=, voice = card.VoiceId] { sounds->PlayCardVoice(voice, type, {.asking = asking}); }));
}

void Flow::TellFailure() {
  const auto put = [this](VX::CameraDepth layer) {
    depth->cameraDepth = layer;
    depth->Initialize();
  };
  failure_ = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>("dialogs/retry");
  if (Files::FreeMegabytes() <= Live::ResourceManagerLogic::LowStorageWarningMB)
    failure_->Object()->GetBelow("Text")->Get<Text>()->text =
        Live::MessageManager::Instance()->GetRawMessage("WRD99990017");
  failure_->Answered.Add(this, [this](bool isAgain) {
    failure_->Close();
    if (!isAgain) Leave();
    for (const auto& answer : std::exchange(answers_, {})) answer(isAgain);
  });
  failure_->ClosedEvent.Add(this, [put] { put(VX::CameraDepth::SystemUI); });
  failure_->Open();
  Live::SoundUtility::PlaySe(Live::SEConst::ErrorPop);
  put(VX::CameraDepth::InGameUI);  // between the screens and the dialogs
}

Task Flow::Cover() {
  if (!isCovered_) co_await lines->Cover();
  isCovered_ = true;
}
Task Flow::Uncover() {
  isHomeVisible_ = isLeaving_;
  co_await lines->Uncover();
  isCovered_ = false;
}

void Flow::PlayLive(const std::string& score) {
  DataManager::Instance()->InGamePrepareData.ScoreResource = score;
  ChangeScene("Master");
}

void Flow::Leave() {
  isLeaving_ = true;
  ChangeScene("EmptyScene");
}
}  // namespace Live
