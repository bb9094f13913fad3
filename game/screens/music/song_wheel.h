// The covers of all songs, turning past, and what is known of the one in the middle.
#pragma once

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
  std::vector<int> levels;  // of its difficulties
  std::string cue;
  float from = 0, to = 0;  // seconds of the part that is played when one wants to listen
  Color top, bottom;       // of the field behind it
  FIELDS(Song, jacket, title, credits, attribute, score, combo, tempo, levels, cue, from, to, top, bottom)
};

class SongCover : public VX::VX_AnimationScrollCell {
  FIELDS_OF(SongCover, VX_AnimationScrollCell, picture, frame_)

 public:
  void SetChosen(bool isChosen);  // it lies on coloured sheets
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
  std::string ScoreName() const;  // notes of the chosen song and difficulty: "lemon_line_hard"

 private:
  void SetTheContents(SongCover& cell, int index, const Song& song) override;
  std::vector<Song> SortData(std::vector<Song> all) override;
  void OnChangeCurrentIndex(int index) override;
  void OnMovingScroll() override;
  void OnEasingEnd() override;
  void Show(std::function<bool(const Song&)> belongs);
  void Choose(bool isChosen);
  Task Listen();

  std::vector<Song> songs_;
  Ref<Text> title_, credits_;
  Ref<Image> attribute_;
  Ref<Ui::Digits> score_, combo_, tempo_;
  Ref<Text> next_;  // how much is missing to the best rank
  std::vector<Ref<Ui::Digits>> levels_;
  Ref<Ui::Tint> field_;
  std::vector<Ref<Toggle>> difficulties_;
  std::vector<int> costs_;  // energy for each
  Ref<Text> cost_;
  Ref<Toggle> listen_;
  std::vector<Ref<Toggle>> tabs_;             // all, then one for each attribute
  Ref<Toggle> heart_, liked_;                 // that of the song in the middle, and the tab of all that have one
  std::function<bool(const Song&)> belongs_;  // to the tab that is chosen
  TaskHandle listening_;
  bool hasTurned_ = false;  // to another song, which is still to be heard
};
}  // namespace Live
