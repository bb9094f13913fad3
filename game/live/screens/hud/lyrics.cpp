#include "game/live/screens/hud/lyrics.h"

#include <algorithm>

#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(Lyrics)

void Lyrics::Follow(const MusicGameManager& game, ScoreEngine& stage) {
  game_ = &game;
  stage.LyricDue.Add(this, &Lyrics::SetLyrics);
  Object()->SetActive(false);
}

void Lyrics::SetLyrics(const std::string& wordId) {
  const bool isWanted = game_->Parameter().inGameType == InGameType::MV && LocalDataManager::Settings().isMvLyric;
  const bool isSung = isWanted && wordId != "0";
  Object()->SetActive(isSung);
  if (!isSung) return;
  text_->text = TextOf(wordId);
  since_ = game_->notes.ElapsedTime();
  const auto& lyrics = game_->Parameter().complex->lyrics;
  const auto isNext = [&](const StageEvent& event) {
    return event.ElapsedTime > since_ + 0.1;
  };  // skips the present line
  const auto next = std::ranges::find_if(lyrics, isNext);
  until_ = next != lyrics.end() ? next->ElapsedTime : since_ + 4;
}

void Lyrics::LateUpdate() {
  const float sung = Clamp01(float((game_->notes.ElapsedTime() - since_) / (until_ - since_)));
  if (std::exchange(sung_, sung) != sung) Rebuild();
}

void Lyrics::Build(Shape& shape) {
  Color back = Look::ink;
  back.a = 0.7f;
  constexpr float ahead[] = {-14, 8, -6, 16, -18};
  const float width = text_->WantedSize().x;
  Rect panel = Object()->Area();  // no wider than the text: the dancers' feet are behind it
  constexpr float margin = 36;
  panel.min.x = -width / 2 - margin;
  panel.size.x = width + 2 * margin;
  shape.AddRound(panel, {}, back, 1e4f);
  for (size_t i = 0; i < 5; ++i) {
    const float end = Clamp(width * sung_ + ahead[i] * Clamp01(sung_ * 8), 0, width), height = -12 - 4 * float(i);
    if (end > 0)
      shape.AddStroke(std::array{vec2(-width / 2, height), vec2(end - width / 2, height)}, 2.5f, Look::lines[i]);
  }
}
}  // namespace Live::InGame
