#include "game/live/screens/hud/in_game_ui_manager.h"

namespace Live::InGame {
REGISTER(InGameUIManager)

void InGameUIManager::Follow(MusicGameManager& game, ScoreEngine& stage) {
  game_ = &game;
  comboCounter_->Follow(game);
  hpGauge_->Follow(game);
  scoreGauge_->Follow(game);
  feverGauge_->Follow(game);
  skillIcons_->Follow(game);
  skillPanel_->Follow(game);
  failAura_->Follow(game, stage);
  lyrics_->Follow(game, stage);
}

Task InGameUIManager::Reset() {
  parts_->alpha = 1;
  parts_->Object()->SetActive(game_->Parameter().inGameType != InGameType::MV);
  hpGauge_->Reset();
  co_await skillPanel_->Preload();
}

void InGameUIManager::LateUpdate() {
  if (game_ && !game_->IsMusicGamePlaying()) parts_->alpha = std::max(0.0f, parts_->alpha - 0.1f);
}
}  // namespace Live::InGame
