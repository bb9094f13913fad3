// The carousel of song covers on the song selection, and the details of the song in the middle.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/ui/digits.h"
#include "game/ui/lists/animation_scroll_view.h"
#include "game/ui/sheets.h"
#include "game/ui/tint.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
using namespace engine;

struct Song {
  std::string jacket, title;
  MessageId credits;
  Ref<Sprite> attribute;
  int score = 0, combo = 0, tempo = 0;
  std::vector<int> levels;  // a level for each difficulty
  std::string cue;
  float from = 0, to = 0;  // the part that the preview plays, in seconds
  Color top, bottom;       // colors of the background
  FIELDS(Song, jacket, title, credits, attribute, score, combo, tempo, levels, cue, from, to, top, bottom)
};

class SongCover : public VX::VX_AnimationScrollCell {
  FIELDS_OF(SongCover, VX_AnimationScrollCell, picture, frame_)

 public:
  void SetChosen(bool isChosen);  // adds colored sheets behind the cover in the middle
  Ref<VX::VX_ImageCustom> picture;

 private:
  Ref<Ui::Sheets> frame_;
  bool isChosen_ = false;
};

class SongWheel : public VX::VX_AnimationScrollView<SongCover, Song> {
  FIELDS_OF(SongWheel, VX_AnimationScrollView, songs_, title_, credits_, attribute_, score_, combo_, tempo_, next_,
            levels_, field_, difficulties_, costs_, cost_, listen_, tabs_, heart_, liked_)

 public:
  void Start() override;
  std::string ScoreName() const;  // the chart of the chosen song and difficulty, like "lemon_line_hard"

 private:
  void SetTheContents(SongCover& cell, int index, const Song& song) override;
  std::vector<Song> SortData(std::vector<Song> all) override;
  void OnChangeCurrentIndex(int index) override;
  void OnMovingScroll() override;
  void OnEasingEnd() override;
  void Show(std::function<bool(const Song&)> belongs);  // shows only songs for which `belongs` returns true
  void Choose(bool isChosen);                           // highlights the cover in the middle
  Task Listen();                                        // plays the preview

  std::vector<Song> songs_;
  Ref<Text> title_, credits_;
  Ref<Image> attribute_;
  Ref<Ui::Digits> score_, combo_, tempo_;
  Ref<Text> next_;  // the points that are missing for the next rank
  std::vector<Ref<Ui::Digits>> levels_;
  Ref<Ui::Tint> field_;
  std::vector<Ref<Toggle>> difficulties_;
  std::vector<int> costs_;  // the energy for each difficulty
  Ref<Text> cost_;
  Ref<Toggle> listen_;
  std::vector<Ref<Toggle>> tabs_;             // a tab for all songs, then one for each attribute
  Ref<Toggle> heart_, liked_;                 // the heart of the song in the middle, and the tab of the liked songs
  std::function<bool(const Song&)> belongs_;  // the filter of the chosen tab
  TaskHandle listening_;
  bool hasTurned_ = false;  // the sound for turning to another song is still to be played
};
}  // namespace Live
