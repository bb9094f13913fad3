#include "game/screens/story/story_card.h"

#include "engine/maths.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(StoryCard)
REGISTER(StoryRow)
REGISTER(StoryRowList)

void StoryCard::Show(const CommonStoryData& story) {
  const auto show = [](const Ref<GameObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
  };
  picture_->Object()->SetActive(!story.isSoon);
  if (!story.isSoon) ImageUtility::LoadAsset(picture_, story.storyImageType, {story.storyId});
  if (number_) {
    number_->text = story.number;
    number_->Object()->SetActive(!story.number.empty());
  }
  if (title_) title_->text = story.title;
  const Color& ink = FindColor(story.IsOpen() ? "ink" : "second");
  for (const Ref<Text>& text : {number_, title_})
    if (text) text->color = ink;
  show(new_, story.IsNew());
  show(read_, story.state == StoryUtility::Read && !story.isSoon);
  show(lock_, story.state == StoryUtility::Locked && !story.isSoon);
  show(soon_, story.isSoon);
  if (condition_) condition_->text = story.condition;
}

void StoryRow::Swing(bool isArriving) {
  for (const Ref<StoryCard>& card : cards) {
    const Ref<GameObject> photo = card->Object();
    const float rest = float(RandomInt(-3, 3));
    if (isArriving) photo->SetLocalAngles({0, 0, 5});
    Turn(photo, {0, 0, isArriving ? -5.0f : -rest}, isArriving ? 0.25f : 0.125f).Then([=] {
      Turn(photo, {0, 0, rest}, isArriving ? 0.25f : 0.125f);
    });
  }
}

void StoryRowList::Show(const CommonStoryDataList& stories) {
  std::vector<StoryRowData> rows;
  for (size_t i = 0; i < stories.size(); i += 2) {
    rows.push_back({stories[i], {}});
    if (i + 1 < stories.size()) rows.back().right = stories[i + 1];
  }
  Activate(std::move(rows));
}
void StoryRowList::Swing(bool isArriving) {
  for (const Ref<StoryRow>& row : CellList())
    if (row->IsActiveCell()) row->Swing(isArriving);
}

void StoryRowList::SetTheContents(StoryRow& row, int index, const StoryRowData& data) {
  for (size_t i = 0; i < row.cards.size(); ++i) {
    const Ref<GameObject> card = row.cards[i]->Object();
    const bool isThere = i == 0 || data.right;
    card->SetActive(isThere);
    if (!isThere) continue;
    const CommonStoryData& story = i ? *data.right : data.left;
    row.cards[i]->Show(story);
    const Ref<Button> button = card->Get<Button>();
    button->Clicked.Remove(this);
    button->Clicked.Add(this, [this, story] { Chosen(story); });
  }
  const bool isLast = index + 1 == int(DataSortList().size());
  for (size_t i = 0; i < row.ways.size(); ++i) {
    row.ways[i]->Object()->Parent()->SetActive(i == size_t(index % 2 + (isLast ? 2 : 0)));
    row.ways[i]->color = lineColor;
  }
}
}  // namespace Live
