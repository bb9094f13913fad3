#include "game/live/key_hands.h"

#include <gtest/gtest.h>

#include "testing/song_player.h"

using namespace Live;
using namespace Live::InGame;

namespace {
// What is left of a thumb's play on a keyboard: when it comes, on which side, and when it goes.
std::vector<FingerMove> OnKeys(std::vector<FingerMove> moves) {
  std::erase_if(moves, [](const FingerMove& move) { return move.phase == Touch::Moved; });
  for (FingerMove& move : moves) move.position = {move.position.x < 0 ? -KeyHands::outside : KeyHands::outside, 0};
  return moves;
}

TEST(KeyHands, PlayEveryChartToAFullCombo) {
  for (const Song& song : Songs())
    for (const int rate : {60, 20}) {
      const auto complex = Load(song);
      const std::vector<FingerMove> moves = OnKeys(PlayByHand(complex->chart, 1, 0.025));
      MusicGameManager game;
      KeyHands keys;
      game.OnGameStart({.complex = complex, .notes = {.difficulty = song.difficulty}});
      std::vector<FingerMove> fingers;
      auto next = moves.begin();
      for (double time = 0; time < complex->chart.notes.back().EndTime() + 1; time += 1.0 / rate) {
        fingers.clear();
        while (next != moves.end() && next->time <= time) fingers.push_back(*next++);
        keys.Aim(fingers, game.notes, time);
        game.Update(time, fingers);
      }
      EXPECT_TRUE(game.IsFullCombo()) << song.name << " at " << rate << " frames a second: " << game.data.MaxComboCount;
    }
}
}  // namespace
