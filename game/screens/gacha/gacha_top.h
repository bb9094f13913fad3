// All scouts that are open: a page for each of them, and a list of small pictures that turns with the pages. The
// buttons belong to the page in front.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/app/flow/widgets/sounding_slide_view.h"
#include "game/screens/gacha/gacha_info_view.h"
#include "game/screens/switch_objects.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class GachaListCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(GachaListCell, VX_ScrollViewCellBase, gachaImage, gachaTypeBadges, focusFrame, newMark)

 public:
  Ref<VX::VX_ImageCustom> gachaImage;
  SwitchObject<GachaType> gachaTypeBadges;
  Ref<GameObject> focusFrame;  // around the one in front
  Ref<GameObject> newMark;     // on those that the player has never seen
};
class GachaListView : public VX::VX_ScrollViewBase<GachaListCell, Api::GachaSchedule> {
  FIELDS_OF(GachaListView, VX_ScrollViewBase)
  void SetTheContents(GachaListCell& cell, int, const Api::GachaSchedule& gacha) override;
};

class GachaInfoSlideCell : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(GachaInfoSlideCell, VX_SlideViewContentsBase, picture, clock, rest, period)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<GameObject> clock;  // only on scouts that end
  Ref<Text> rest, period;
};
class GachaInfoSlidePanel : public LIVE_SlideViewDataLayout<GachaInfoSlideCell, Api::GachaSchedule> {
  FIELDS_OF(GachaInfoSlidePanel, LIVE_SlideViewDataLayout, leftButton, rightButton)

 public:
  Ref<Button> leftButton, rightButton;
  Event<const Api::GachaSchedule&> Focused;
  void Awake() override;
  void LateUpdate() override;

 private:
  void SetUpContents(GachaInfoSlideCell& page, const Api::GachaSchedule& gacha) override;
  void OnFocused(int index) override;
  float HotfixDurationTime() const override { return 0.8f; }
};

class GachaTopController : public InstantBehaviour<GachaTopController>,
                           public IUIRefresh,
                           public IUIRefreshWaitComplete,
                           public VX::IOnActivated {
  FIELDS_OF(GachaTopController, Component, gachaListView_, gachaInfoSlidePanel_, view_, offer_, empty_, purse_, points_,
            tickets_, details_, rates_, options_)

 public:
  void Start() override;
  void Refresh() override;
  void Refresh(std::function<void()> complete) override {
    Refresh();
    complete();
  }
  void OnActivated() override;

 private:
  static void OpenOptions();
  void Focus(const Api::GachaSchedule& gacha);
  void ShowHeld();

  Ref<GachaListView> gachaListView_;
  Ref<GachaInfoSlidePanel> gachaInfoSlidePanel_;
  Ref<GachaInfoViewDataManager> view_;
  Ref<GameObject> offer_, empty_;  // the view of the scouts, and the one without any
  Ref<GameObject> purse_, points_;
  std::vector<Ref<GameObject>> tickets_;  // for one card, and for ten
  Ref<Button> details_, rates_, options_;
};
}  // namespace Live
