// The wait before a song is played for the first time: its cover, a word that one of the five explains, and five lines
// that fill while the stage is made ready.
#pragma once

#include "game/live/screens/song_label.h"
#include "game/live/screens/speaker.h"
#include "game/ui/digits.h"
#include "game/ui/tint.h"
#include "game/ui/wipe.h"

namespace Live::InGame {
class FillingLines : public Widget {
  FIELDS_OF(FillingLines, Widget, share)

 public:
  float share = 0;  // a fifth of it is one line
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

class LiveLoading : public Component {
  FIELDS_OF(LiveLoading, Component, page_, field_, contents_, song_, stage_, speaker_, number_, lines_, wipe_)

 public:
  void Open(const InGameLiveParameter& live);
  float next = 0.1f;  // the share that will be ready soon
  Task Close();       // over when the screen is covered; the page is gone then
  void Update() override;

 private:
  void Tell();

  Ref<GameObject> page_;
  Ref<Ui::Tint> field_;
  Ref<GameObject> contents_;  // before the song is known there are only field and lines
  Ref<SongLabel> song_;
  Ref<Text> stage_;
  Ref<Speaker> speaker_;
  Ref<Ui::Digits> number_;
  Ref<FillingLines> lines_;
  Ref<Ui::Wipe> wipe_;
  double since_ = 0;
};
}  // namespace Live::InGame
