// Nothing but her: one finger turns the camera around her, two fingers move the picture and enlarge it, and a tap makes
// her react. The widgets in front of her leave when no finger has touched the screen for a while. The page can lie on
// its side, for a phone that is held upright.
#pragma once

#include "game/screens/member/model/model_viewer.h"
#include "game/screens/member/model/tween_ui.h"
#include "game/ui/held_fingers.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class PreviewView : public Widget {
  FIELDS_OF(PreviewView, Widget, viewer_, picture_, behind_, back_, landscape_, upright_, hideUIs_, gestures_,
            zoomLines_, nearer_, farther_, photos_, looks_, turns_, resets_, notice_, noticeText_)

 public:
  using Orientation = ModelViewer::Orientation;
  static constexpr const char* OrientationLocalSaveKey = "OrientationLocalSaveKey";

  void SetPerson(int person);  // chooses the picture behind her
  void Open();
  void Close();
  void ChangeOrientation(Orientation orientation);
  void TakeScreenShot();

  void Awake() override;
  void Update() override;
  void Build(Shape&) override {}
  void OnDown(const Touch& touch) override;
  void OnBeginDrag(const Touch&) override { isDrag_ = true; }
  void OnClick(const Touch&) override;
  bool OnScroll(vec2 steps) override;  // for those without fingers

 private:
  void Turn(Orientation orientation);
  void MoveFingers();
  void ShowParts(bool isShown, float seconds);
  void ShowBehind(bool isShown);
  void ShowZoom();
  void Zoom(float change);
  void Tell(const std::string& text);

  Ref<ModelViewer> viewer_;
  Ref<VX::VX_ImageCustom> picture_;
  std::vector<Ref<GameObject>> behind_;  // the area of the picture
  Ref<GameObject> back_;                 // the button of the page
  Ref<GameObject> landscape_, upright_;  // the two sets of buttons
  ViewBase hideUIs_;
  Ref<GameObject> gestures_;  // explains the gestures at the first visits
  std::vector<Ref<GameObject>> zoomLines_;
  std::vector<Ref<Button>> nearer_, farther_, photos_;
  std::vector<Ref<Toggle>> looks_;
  std::vector<Ref<Button>> turns_, resets_;
  Ref<GameObject> notice_;  // of the upright page; the other one has that of all screens
  Ref<Text> noticeText_;

  bool isOpen_ = false, isShown_ = true;
  float idle_ = 0;  // seconds since the last touch
  Ui::HeldFingers fingers_;
  bool isDrag_ = false;
  Orientation orientation_ = Orientation::Landspace;
  TaskHandle telling_;
};
}  // namespace Live
