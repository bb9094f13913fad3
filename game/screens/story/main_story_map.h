// A chapter as a road of five lines with a stop for each episode. It is colored as far as the player may read, and her
// favourite idol stands beside the chosen stop.
#pragma once

#include "game/screens/story/story_card.h"
#include "game/ui/effects/band.h"

namespace Live {
class MainStoryStop : public StoryCard {
  FIELDS_OF(MainStoryStop, StoryCard, sheets_, open_)

 public:
  int storyId = 0;
  void Choose(bool isChosen);
  void Open(float after);  // its lock falls

 private:
  Ref<GameObject> sheets_;  // below the chosen stop
  Ref<GameObject> open_;    // a lock that falls
};

// The chosen idol does not stand still: she sways, turns round, hops or bows, as it comes.
class MainStoryCharacterAnimation : public Component {
  FIELDS_OF(MainStoryCharacterAnimation, Component, picture_)

 public:
  void Awake() override;
  void OnEnable() override { OnStateEnter("Stand"); }

 private:
  void OnStateEnter(Id state);
  Ref<Image> picture_;
};

// Places the stops and lines of a chapter, as its layout file says: the id of an episode, the cell where it stands, 1
// if a line begins there, and the cell where that ends.
class MainStoryButtonGenerator : public Component {
  FIELDS_OF(MainStoryButtonGenerator, Component, mainStoryButton_, miniScreenLine_, buttonParent_, lineParent_,
            character_, end_)

 public:
  Event<int> Tapped;
  static vec2 ConvertGridToPosition(int grid);  // of one of the 310 cells
  // `opening` is an episode that has just become open. It still looks locked, until OpenNext is called.
  Task CreateMainStoryLayout(int chapterNum, int opening = 0);
  void OpenNext();
  void Select(int mainStoryId);

 private:
  void Draw(const std::string& layout, const CommonStoryDataList& episodes, int opening, bool isLast);
  Ref<MainStoryStop> CreateMainStoryButton(CommonStoryData episode, vec2 position, bool isOpening);
  Ref<Ui::Band> CreateLine(vec2 start, vec2 end, bool isColored);

  Ref<MainStoryStop> mainStoryButton_;  // the models
  Ref<GameObject> miniScreenLine_;
  Ref<GameObject> buttonParent_, lineParent_;
  Ref<GameObject> character_;  // the idol
  Ref<GameObject> end_;        // the double bar behind the last chapter
  std::vector<Ref<MainStoryStop>> stops_;
  Ref<MainStoryStop> openingStop_;
  CommonStoryData openingEpisode_;
  Ref<Ui::Band> openingLine_;
};
}  // namespace Live
