// The first page of the result: the song, the rank, the judgements and the most important rewards.
#pragma once

#include "game/live/screens/result/result_data.h"
#include "game/live/screens/song_label.h"
#include "game/sound/sound_source_cue.h"

namespace Live::InGame {
class ResultScore : public Component {
  FIELDS_OF(ResultScore, Component, song_, fullCombo_, newRecord_, newCombo_, record_, rank_, noRank_, comboRank_,
            results_, won_, friendship_)

 public:
  void Fill(const ResultData& data);
  void Update() override;
  void OnDisable() override;

 private:
  void ShowRanks(const ResultData& data);
  void ShowResults(const InGameData& play);
  void ShowRecord(const ResultData& data);
  void ShowFriendship(const ResultData& data);

  Ref<SongLabel> song_;
  Ref<GameObject> fullCombo_, newRecord_, newCombo_;
  Ref<Text> noRank_;  // kind words in place of a rank
  Ref<Text> record_;
  Ref<Image> rank_;
  Ref<Plate> comboRank_;                  // with the letter on it
  std::vector<Ref<GameObject>> results_;  // rows from PERFECT to MISS, each with a bar
  std::vector<Ref<GameObject>> won_;      // money, friend points and experience
  Ref<GameObject> friendship_;            // the friendship of the leader and her best friend in the unit
  Ref<SoundSourceCue> cheer_;             // the cheering audience
  float cheerVolume_ = 0;
};
}  // namespace Live::InGame
