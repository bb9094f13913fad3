#include "game/live/screens/master_game_scene.h"

#include "engine/program.h"
#include "engine/tween.h"
#include "game/live/data/data_sources.h"

namespace Live::InGame {
REGISTER(MasterGameScene)

namespace {
constexpr std::string_view musics[] = {"lemon_line", "cider", "south"};  // by the numbers of their dances, from 1

// Of five good cards, for who opens a song from the command line.
UnitStrength VisitingUnit() {
  UnitStrength unit{.musicLevel = 15,
                    .tensionBonus = 0.2f,
                    .damage = {0, 50, 20, 0, 0, 0},
                    .rankScores = {900000, 700000, 450000, 200000}};
  for (int i = 0; i < 5; ++i)
    unit.cards.push_back({{0, 18000, 18000, 18000, 18000, 18000, 200}, AttributeType::Active});
  return unit;
}
}  // namespace

void MasterGameScene::Awake() {
  SetFrameRate(60);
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
  TakeSong(Program::Option("live").value_or("lemon_line_hard"));
  pause_->Clicked.Add(this, [this] { core_->SetPause(true); });
  dialogs_->Resumed.Add(this, [this] { core_->SetPause(false); });
  dialogs_->Retired.Add(this, &MasterGameScene::Leave);
  dialogs_->Retried.Add(this, &MasterGameScene::PlayAgain);
}

void MasterGameScene::TakeSong(const std::string& name) {
  InGameLiveParameter& parameter = core_->parameter;
  parameter.ScoreResource = name;
  const auto complex = DataSources::LoadBuiltInComplex({.scoreName = name});
  if (!complex) return;  // StartGame says so, too
  parameter.MusicResource = complex->chart.music;
  parameter.Difficulty = complex->chart.difficulty;
  const auto music = std::ranges::find(musics, parameter.MusicResource);
  parameter.MusicId = music == std::end(musics) ? 1 : int(music - musics) + 1;
  parameter.DanceResource = std::to_string(parameter.MusicId);
  core_->game = {.notes = {.difficulty = parameter.Difficulty, .isAutoPlay = Program::Option("autoplay").has_value()},
                 .unit = VisitingUnit()};
}

void MasterGameScene::Start() {
  field_->Follow(core_->musicGame);
  aura_->Follow(core_->musicGame);
  sounds_->Follow(core_->musicGame);
  board_->Follow(core_->musicGame, core_->scoreEngine);
  musicTitle_->Follow(core_->musicGame);
  PlayAgain();
}

Task MasterGameScene::PrepareScene() {
  co_await All(board_->Reset(), musicTitle_->Load(core_->parameter.MusicId));
  if (cover_->color.a == 1) {  // it was not played before
    for (const Ref<GameObject>& root : Object()->GetScene()->Roots()) co_await DrawAhead(root, camera_->target);
    Animate(cover_, cover_->color.a, 0, 0.8f);
  }
  co_await musicTitle_->Open();
}

void MasterGameScene::Update() {
  if (IsBackPressed() && !dialogs_->OnBackKey()) gameover_ ? gameover_->giveUpButton->Clicked() : core_->SetPause(true);
}

// ---- dialogs

using enum DialogManager::DialogType;

void MasterGameScene::OnPauseChanged(bool isPaused) {
  if (isPaused) dialogs_->OpenDialog(Pause);
}

void MasterGameScene::OnFinished(InGameCore::Outcome outcome) {
  const bool isNotPlayable = outcome == InGameCore::Outcome::NotPlayable;
  if (Program::Option("headless") && !Program::Option("seconds")) return Program::End(isNotPlayable);
  if (outcome != InGameCore::Outcome::GameOver) return dialogs_->OpenDialog(isNotPlayable ? NotPlayable : Clear);
  gameover_ = Copy(BuiltIn<Gameover>("live/game_over"), Object());
  gameover_->retryButton->Clicked.Add(this, &MasterGameScene::PlayAgain);
  gameover_->giveUpButton->Clicked.Add(this, [this] { dialogs_->OpenDialog(GameOverRetire); });
  gameover_->StartAnime(core_->musicGame.data.Score);
}

void MasterGameScene::PlayAgain() {
  dialogs_->CloseDialog();
  if (gameover_) std::exchange(gameover_, nullptr)->HideAllObject();
  pause_->Object()->SetActive(true);
  outcomes_.clear();
  core_->StartGame();
}

void MasterGameScene::Leave() {
  if (Program::Option("live")) return Program::End();
  core_->Clear();
  Scene::Load(home_);
  Object()->GetScene()->Unload();
}

void MasterGameScene::OnDestroy() {
  SetFrameRate(30);
  InGameCore::RemoveInstance();
}

void MasterGameScene::OnApplicationQuit() {
  const InGameData& data = core_->musicGame.data;
  Program::Report("score", data.Score);
  Program::Report("maxCombo", data.MaxComboCount);
  for (const auto& [name, result] : {std::pair("perfect", TimingResultType::Perfect),
                                     {"great", TimingResultType::Great},
                                     {"good", TimingResultType::Good},
                                     {"bad", TimingResultType::Bad},
                                     {"miss", TimingResultType::Miss}})
    Program::Report(name, data.GetTimingResultCounts(result));
  Program::Report("life", data.Hp);
  Program::Report("notes", outcomes_);
}
}  // namespace Live::InGame
