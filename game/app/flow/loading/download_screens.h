// The screens of long downloads. Five lines fill up, and each of them brings one of the five idols.
#pragma once

#include "game/app/flow/loading/loading_screens.h"
#include "game/app/flow/widgets/sounding_slide_view.h"
#include "game/data/master/queries/characters.h"
#include "game/ui/digits.h"
#include "game/ui/effects/filling_lines.h"
#include "game/ui/effects/rise.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// The common part: the lines and numbers follow the progress and never go back.
class DownloadScreen : public LoadingScreenBase {
  FIELDS_OF(DownloadScreen, LoadingScreenBase, lines_, percent_, size_, files_, members_)

 public:
  void SetProgressValue(LoadingProgress progress) override;
  void Update() override;

 protected:
  void Begin();
  void Finish() { share_ = 1; }
  bool IsComplete() const { return share_ >= 1; }
  float Shown() const { return lines_->share; }
  const std::vector<Ref<Image>>& Members() const { return members_; }

 private:
  Ref<Ui::FillingLines> lines_;
  Ref<Ui::Digits> percent_;
  Ref<Text> size_;                   // "24.6／38.2 MB"
  Ref<Text> files_;                  // "12／340", when there are several
  std::vector<Ref<Image>> members_;  // in the order of the lines
  float share_ = 0;
  double bytes_ = 0;  // of all files
};

// A page for each team. The player turns them, and after a while they turn by themselves.
class FirstDownloadSlideCell : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(FirstDownloadSlideCell, VX_SlideViewContentsBase, teamImage)

 public:
  Ref<VX::VX_ImageCustom> teamImage;
};
class FirstDownloadSlideView : public LIVE_SlideViewDataLayout<FirstDownloadSlideCell, MasterTeam> {
  FIELDS_OF(FirstDownloadSlideView, LIVE_SlideViewDataLayout)

 public:
  Event<const MasterTeam&> Focused;

 private:
  void SetUpContents(FirstDownloadSlideCell& page, const MasterTeam& team) override;
  void OnFocused(int index) override;
};

// The first download fills the screen. It introduces the teams; idols who have not arrived yet are pale.
class FirstDownloadScreen : public DownloadScreen {
  FIELDS_OF(FirstDownloadScreen, DownloadScreen, place_, slideView_, introduction_)

 public:
  bool leadsToScene = false;                        // it stays until the next scene covers the one behind it
  bool HasArrived() const { return Shown() >= 1; }  // all five are there
  void Awake() override;
  void SetActiveScreen(bool isActive) override;
  void Update() override;

 private:
  void Introduce(const MasterTeam& team);
  void LeavePlace();
  Task Close();

  Ref<Image> place_;
  Ref<GameObject> usesPlace_;  // keeps its picture in memory
  Ref<FirstDownloadSlideView> slideView_;
  Ref<Text> introduction_;
  double since_ = 0;  // when the present team came
  TaskHandle closing_;
};

// A dialog over the present screen. Each member walks on the tip of her line. It opens when a download takes longer
// than a moment, and closes itself.
class MultipleProgressScreen : public DownloadScreen {
  FIELDS_OF(MultipleProgressScreen, DownloadScreen, curtain_, window_, about_, name_, cover_)

 public:
  int musicId = 0;  // the song whose files come next; 0: they belong to none
  void SetActiveScreen(bool isActive) override;
  void Update() override;

 private:
  Task Open();
  Task Close();
  void ShowSong();

  Ref<Image> curtain_;
  Ref<GameObject> window_;
  Ref<GameObject> about_;  // stands beside the cover, or in its place
  Ref<Text> name_;
  Ref<VX::VX_ImageCustom> cover_;
  float aboutX_ = 0;
  std::vector<int> faces_;  // of the members
  Own<Thing> usesFaces_;    // keeps their pictures in memory
  TaskHandle movement_;
};
}  // namespace Live
