#include "game/live/screens/master_game_scene.h"

#include <cstdio>

#include "engine/program.h"
#include "game/data/master/queries/cards.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/data_manager.h"
#include "game/live/notes/in_game_master_utility.h"
#include "game/live/screens/visit.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(MasterGameScene)

void MasterGameScene::Awake() {
  SetFrameRate(60);
  SoundSystem::Manager()->StopBgm(0.5f);
  core_ = InGameCore::Instance();
  core_->prepareScene = [this] { return PrepareScene(); };
  core_->celebrate = [this] {
    pause_->Object()->SetActive(false);
    return gameClear_->Play(core_);
  };
  core_->PauseChanged.Add(this, &MasterGameScene::OnPauseChanged);
  core_->Finished.Add(this, &MasterGameScene::OnFinished);
  core_->musicGame.Judged.Add(this, [this](const Judgement& judgement) {
    if (judgement.isCounted)
      outcomes_.push_back({judgement.note.Entry().time, NameOf(judgement.result), judgement.late});
  });
  pause_->Clicked.Add(this, [this] { core_->SetPause(true); });
  dialogs_->Resumed.Add(this, [this] { core_->SetPause(false); });
  dialogs_->Retired.Add(this, &MasterGameScene::Leave);
  dialogs_->Retried.Add(this, &MasterGameScene::PlayAgain);
}

void MasterGameScene::Start() {
  concert_ = Object()->GetBelow<Concert>();
  // Of a song before, the last position stays in Now.
  concert_->Follow(core_->scoreEngine, [this] { return core_->scoreEngine.ElapsedTime() > 0 ? Now.music : 0; });
  field_->Follow(core_->musicGame);
  aura_->Follow(core_->musicGame);
  sounds_->Follow(core_->musicGame);
  board_->Follow(core_->musicGame, core_->scoreEngine);
  musicTitle_->Follow(core_->musicGame);
  std::string song = Program::Option("live").value_or(core_->parameter.ScoreResource);
  if (song.empty()) song = "lemon_line_hard";
  Object()->Add<Visit>()->Prepare(song, [this](const InGameLiveParameter& parameter) { Open(parameter); });
}

void MasterGameScene::Open(const InGameLiveParameter& parameter) {
  if (!Assert(parameter.UnitData.UnitNo, "there is no live {0}", parameter.ScoreResource))
    return OnFinished(InGameCore::Outcome::NotPlayable);
  core_->parameter = parameter;
  core_->game = InGameMasterUtility::GetGameParameter(parameter, DataManager::Instance()->PlayerData.CardList);
  core_->game.notes.isAutoPlay = Program::Option("autoplay").has_value();
  if (!Program::Option("headless")) core_->game.seed = uint64_t(RandomInt(0, 1 << 30));
  const SettingData& settings = LocalDataManager::Settings();
  field_->iconSize = settings.liveRhythmIconSize;
  shade_->color.a = Lerp(0.8f, shade_->color.a, float(settings.liveSceneBrightness) / 100);
  loading_->Open(parameter);
  loading_->next = 0.4f;
  PlayAgain();
}

Task MasterGameScene::PrepareScene() {
  if (loading_) loading_->next = 0.8f;
  co_await All(board_->Reset(), musicTitle_->Load(core_->parameter.MusicId));
  if (loading_) {
    for (const Ref<GameObject>& root : Object()->GetScene()->Roots()) co_await DrawAhead(root, camera_->target);
    cover_->Object()->SetActive(false);
    co_await loading_->Close();
  }
  Greet();
  co_await musicTitle_->Open();
}

// The first of the unit, as the title comes.
void MasterGameScene::Greet() const {
  const std::vector<int>& cards = core_->parameter.UnitData.MainCardNoList;
  const Api::PlayerCard* const own = cards.empty() ? nullptr : PlayerDataUtility::FindPlayerCard(cards.front());
  if (const MasterCard* const card = own ? MasterCardUtility::FetchMasterCard(own->CardId) : nullptr)
    SoundSystem::Manager()->PlayInGameCardVoice(card->VoiceId, LiveSoundManager::CardVoiceType::LiveStart);
}

void MasterGameScene::Update() {
  if (!IsBackPressed() || dialogs_->OnBackKey()) return;
  if (gameover_) gameover_->giveUpButton->Clicked();
  else if (LocalDataManager::Settings().isEnableBackKeyLivePause && core_->IsPlaying()) pause_->Clicked();
}

// ---- dialogs

using enum DialogManager::DialogType;

void MasterGameScene::OnPauseChanged(bool isPaused) {
  concert_->SetPause(isPaused);
  if (isPaused) dialogs_->OpenDialog(Pause);
}

void MasterGameScene::OnFinished(InGameCore::Outcome outcome) {
  const bool isNotPlayable = outcome == InGameCore::Outcome::NotPlayable;
  if (Program::Option("headless") && !Program::Option("seconds")) return Program::End(isNotPlayable);
  if (!isNotPlayable) PrintOutcome();
  if (outcome != InGameCore::Outcome::GameOver) return dialogs_->OpenDialog(isNotPlayable ? NotPlayable : Clear);
  pause_->Object()->SetActive(false);
  gameover_ = Copy(BuiltIn<Gameover>("live/game_over"), Object());
  gameover_->retryButton->Clicked.Add(this, &MasterGameScene::PlayAgain);
  gameover_->giveUpButton->Clicked.Add(this, [this] { dialogs_->OpenDialog(GameOverRetire); });
  gameover_->StartAnime(core_->musicGame.data.Score);
}

void MasterGameScene::PlayAgain() {
  SoundSystem::Manager()->StopAllSe();  // the fanfare of the last time
  dialogs_->CloseDialog();
  if (gameover_) std::exchange(gameover_, nullptr)->HideAllObject();
  pause_->Object()->SetActive(true);
  outcomes_.clear();
  ++core_->game.seed;
  core_->StartGame();
}

void MasterGameScene::Leave() {
  if (Program::Option("live")) return Program::End();
  core_->Clear();
  Object()->GetScene()->Unload();
}

void MasterGameScene::OnDestroy() {
  SetFrameRate(30);
  if (const auto sounds = SoundSystem::Manager()) sounds->StopAllSe(), sounds->StopAllVoice();
  InGameCore::RemoveInstance();
}

static constexpr std::pair<const char*, TimingResultType> kResults[] = {{"perfect", TimingResultType::Perfect},
                                                                        {"great", TimingResultType::Great},
                                                                        {"good", TimingResultType::Good},
                                                                        {"bad", TimingResultType::Bad},
                                                                        {"miss", TimingResultType::Miss}};

// For whoever started the program from a terminal. Without a window the outcome of the program says all this.
void MasterGameScene::PrintOutcome() const {
  if (Program::Option("headless")) return;
  const InGameData& data = core_->musicGame.data;
  std::string line = Format("score {0}, combo {1}", data.Score, data.MaxComboCount);
  for (const auto& [name, result] : kResults) line += Format(", {0} {1}", name, data.GetTimingResultCounts(result));
  std::puts(line.c_str());
}

void MasterGameScene::OnApplicationQuit() {
  if (!Program::Option("headless")) return;
  const InGameData& data = core_->musicGame.data;
  Program::Report("score", data.Score);
  Program::Report("maxCombo", data.MaxComboCount);
  for (const auto& [name, result] : kResults) Program::Report(name, data.GetTimingResultCounts(result));
  Program::Report("life", data.Hp);
  Program::Report("notes", outcomes_);
}
}  // namespace Live::InGame
