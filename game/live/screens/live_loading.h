// The loading screen of a live: the song, a tip from one of the five, and five lines that show the progress.
#pragma once

#include "game/app/flow/figures/speaker.h"
#include "game/live/screens/song_label.h"
#include "game/ui/digits.h"
#include "game/ui/effects/filling_lines.h"
#include "game/ui/effects/tint.h"
#include "game/ui/effects/wipe.h"

namespace Live::InGame {
class LiveLoading : public Component {
  FIELDS_OF(LiveLoading, Component, page_, field_, contents_, song_, stage_, speaker_, number_, lines_, wipe_)

 public:
  void Open(const InGameLiveParameter& live);
  float next = 0.1f;  // the progress that the lines approach
  Task Close();       // ends when the wipe covers the screen and the page is gone
  void Update() override;

 private:
  void Tell();

  Ref<GameObject> page_;
  Ref<Ui::Tint> field_;
  Ref<GameObject> contents_;  // hidden until the song is known
  Ref<SongLabel> song_;
  Ref<Text> stage_;
  Ref<Speaker> speaker_;
  Ref<Ui::Digits> number_;
  Ref<Ui::FillingLines> lines_;
  Ref<Ui::Wipe> wipe_;
  double since_ = 0;
};
}  // namespace Live::InGame
