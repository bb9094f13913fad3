// Stories on cards, and lists with two of them in a row.
#pragma once

#include "engine/button.h"
#include "engine/stroke.h"
#include "engine/text.h"
#include "game/screens/story/common_story_data.h"
#include "game/ui/lists/scroll_view.h"

namespace Live {
// A template can leave out any of these.
class StoryCard : public Component {
  FIELDS_OF(StoryCard, Component, picture_, number_, title_, new_, read_, lock_, condition_, soon_)

 public:
  void Show(const CommonStoryData& story);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> number_, title_;
  Ref<GameObject> new_, read_;
  Ref<GameObject> lock_;  // darkens the picture
  Ref<Text> condition_;
  Ref<GameObject> soon_;
};

struct StoryRowData {
  CommonStoryData left;
  std::optional<CommonStoryData> right;  // missing in the last row of an odd number
};

class StoryRow : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(StoryRow, VX_ScrollViewCellBase, cards, ways)

 public:
  std::vector<Ref<StoryCard>> cards;  // each on a button
  // The line on which the cards hang: with its turn at the right and at the left, and as it leaves the last row there.
  // Other lists have none.
  std::vector<Ref<Stroke>> ways;
  // The cards swing, and come to rest a little aslant.
  void Swing(bool isArriving);
};

class StoryRowList : public VX::VX_ScrollViewBase<StoryRow, StoryRowData> {
  FIELDS_OF(StoryRowList, VX_ScrollViewBase)

 public:
  Color lineColor = kWhite;
  Event<const CommonStoryData&> Chosen;
  void Show(const CommonStoryDataList& stories);
  void Swing(bool isArriving);

 protected:
  void SetTheContents(StoryRow& row, int index, const StoryRowData& data) override;
};
}  // namespace Live
