// Covers of songs that turn past.
#pragma once

#include "game/ui/lists/animation_scroll_view.h"

namespace Gallery {
using namespace engine;

struct Song {
  Ref<Sprite> cover;
  std::string name;
  FIELDS(Song, cover, name)
};

// Has no song of its own: the wheel puts a cover into picture through SetTheContents.
class SongCover : public VX::VX_AnimationScrollCell {
  FIELDS_OF(SongCover, VX_AnimationScrollCell, picture)

 public:
  Ref<Image> picture;
};

class SongWheel : public VX::VX_AnimationScrollView<SongCover, Song> {
  FIELDS_OF(SongWheel, VX_AnimationScrollView, songs_, name_, left_, right_)

 public:
  void Start() override;

 private:
  void SetTheContents(SongCover& cell, int, const Song& song) override { cell.picture->sprite = song.cover; }
  // The song is used unchecked, so index has to lead to one. OnEasingEnd reports the text that was
  // set here.
  void OnChangeCurrentIndex(int index) override { name_->text = GetDataByIndex(index)->name; }
  void OnEasingEnd() override;
  std::vector<Song> songs_;
  Ref<Text> name_;
  Ref<Button> left_, right_;
};
}  // namespace Gallery
