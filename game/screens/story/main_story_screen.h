// The screen of the main story: a chapter's map, the way to the other chapters, and the button that goes on reading.
#pragma once

#include "game/screens/story/chapter_select.h"
#include "game/screens/story/main_story_map.h"
#include "game/screens/story/story_select_manager.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class MainStoryScreen : public Component, public VX::IOnActiveBegin, public VX::IOnActivated {
  FIELDS_OF(MainStoryScreen, Component, background_, map_, chapters_, miniScreen_, read_, readText_, condition_, voice_,
            voiceText_)

 public:
  void Awake() override;
  Task OnActiveBegin() override;
  void OnActivated() override;

 private:
  Task ShowChapter(int opening);
  Task ShowProgress();
  void ShowVoice();
  void Choose(int mainStoryId);
  void OnTap(int mainStoryId);

  Ref<VX::VX_ImageCustom> background_;
  Ref<MainStoryButtonGenerator> map_;
  Ref<ChapterSelectScrollView> chapters_;
  Ref<MiniScreen> miniScreen_;
  Ref<Button> read_;
  Ref<Text> readText_;
  Ref<GameObject> condition_;  // stands in the place of the button when the episode is locked
  Ref<Toggle> voice_;
  Ref<Text> voiceText_;

  int opening_ = 0;  // the episode that the last one has opened
  TaskHandle showing_;
};
}  // namespace Live
