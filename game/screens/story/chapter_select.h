// The chapters of the main story on a carousel, beside the picture of the one in the middle.
#pragma once

#include "engine/text.h"
#include "game/ui/lists/animation_scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class ChapterSelectScrollCell : public VX::VX_AnimationScrollCell {
  FIELDS_OF(ChapterSelectScrollCell, VX_AnimationScrollCell, number, news)

 public:
  Ref<Text> number;
  Ref<GameObject> news;  // marks a chapter with something new to read
};

class ChapterSelectScrollView : public VX::VX_AnimationScrollView<ChapterSelectScrollCell, int> {
  FIELDS_OF(ChapterSelectScrollView, VX_AnimationScrollView)

 public:
  Event<int> Passed, Stopped;  // the chapter in the middle, during a movement and after it
  void Awake() override;

 private:
  void SetTheContents(ChapterSelectScrollCell& cell, int index, const int& chapter) override;
  void OnChangeCurrentIndex(int index) override { Tell(Passed, index); }
  void OnEasingEnd() override { Tell(Stopped, CurrentCellIndex()); }
  void Tell(Event<int>& event, int index) {
    if (const int* const chapter = GetDataByIndex(index)) event(*chapter);
  }
};

class MiniScreen : public Component {
  FIELDS_OF(MiniScreen, Component, picture, name, read)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Text> name, read;
  void SetChapter(int chapter);
};
}  // namespace Live
