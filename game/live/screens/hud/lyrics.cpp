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
  // The picture grows dark towards its lower edge, from side to side. A panel would lie on somebody's skirt.
  constexpr vec2 steps[] = {{76, 0}, {34, 0.6f}, {-200, 0.85f}};   // heights, and how dark it is there
  const float side = Object()->Parent()->Area().size.x / 2 + 200;  // also beyond the safe area
  shape.Use(nullptr);
  uint32_t above[2] = {};
  for (const vec2 step : steps) {
    Color dark = Look::ink;
    dark.a = step.y;
    const uint32_t left = shape.AddCorner({-side, step.x}, {}, dark), right = shape.AddCorner({side, step.x}, {}, dark);
    if (step.y > 0) {
      shape.AddTriangle(above[0], above[1], right);
      shape.AddTriangle(above[0], right, left);
    }
    above[0] = left;
    above[1] = right;
  }
  constexpr float ahead[] = {-14, 8, -6, 16, -18};
  const float width = text_->WantedSize().x;
  for (size_t i = 0; i < 5; ++i) {
    const float end = Clamp(width * sung_ + ahead[i] * Clamp01(sung_ * 8), 0, width), height = -12 - 4 * float(i);
    if (end > 0)
      shape.AddStroke(std::array{vec2(-width / 2, height), vec2(end - width / 2, height)}, 2.5f, Look::lines[i]);
  }
}
}  // namespace Live::InGame
