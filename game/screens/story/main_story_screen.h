// The screen of the main story: a chapter's map, the way to the other chapters, and the button that goes on reading.
#pragma once

#include "game/screens/story/main_story_map.h"
#include "game/screens/story/story_select_manager.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
// A chapter on the bar below the map. The shown one is wider than the others.
class ChapterSelectCell : public Component {
  FIELDS_OF(ChapterSelectCell, Component, button, shown_, other_, picture_, name_, read_, number_, new_)

 public:
  Ref<Button> button;
  void Show(int chapter, const StorySelectManager& manager);

 private:
  Ref<GameObject> shown_, other_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_, read_;
  Ref<Text> number_;
  Ref<GameObject> new_;
};

class MainStoryScreen : public Component, public VX::IOnActiveBegin, public VX::IOnActivated {
  FIELDS_OF(MainStoryScreen, Component, background_, map_, character_, chapters_, chapter_, read_, readText_,
            condition_, voice_, voiceText_)

 public:
  void Awake() override;
  Task OnActiveBegin() override;
  void OnActivated() override;

 private:
  Task ShowChapter(int opening);
  Task ShowProgress();
  void ShowChapters();
  void Choose(int mainStoryId);
  void OnTap(int mainStoryId);

  Ref<VX::VX_ImageCustom> background_;
  Ref<MainStoryButtonGenerator> map_;
  Ref<VX::VX_ImageCustom> character_;
  Ref<GameObject> chapters_;
  Ref<ChapterSelectCell> chapter_;  // the model
  Ref<Button> read_;
  Ref<Text> readText_;
  Ref<GameObject> condition_;  // stands in the place of the button when the episode is locked
  Ref<Toggle> voice_;
  Ref<Text> voiceText_;

  std::vector<Ref<ChapterSelectCell>> cells_;
  int opening_ = 0;  // the episode that the last one has opened
  TaskHandle showing_;
};
}  // namespace Live
