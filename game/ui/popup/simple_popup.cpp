#include "game/ui/popup/simple_popup.h"

#include <algorithm>

namespace VX {
REGISTER(VX_SimplePopup)

void VX_SimplePopup::Awake() {
  if (Contents()) place_ = Contents()->localPosition;
  if (curtain_) curtainAlpha_ = std::exchange(curtain_->color.a, 0);
  if (close_) close_->Clicked.Add(this, &VX_SimplePopup::OnPushCloseButton);
  Base::Awake();
}

static vec3 ScaleIn(const VX_SimplePopup::TransformData& pose) {
  constexpr float least = 0.01f;  // a scale of 0 could not be inverted for touches
  return vec3(vec2(std::max(pose.scaleTo, least)), 1);
}
vec3 VX_SimplePopup::PlaceIn(const TransformData& pose) const {
  return place_ + vec3(pose.positionX, pose.positionY, 0);
}

void VX_SimplePopup::OnOpenBefore() {
  for (Tween& move : moves_) move.Stop();
  Contents()->localScale = ScaleIn(HideTransformData);
  Contents()->localPosition = PlaceIn(HideTransformData);
  Contents()->Get<Group>()->alpha = HideTransformData.alphaTo;
  if (curtain_) curtain_->color.a = 0;
}
Task VX_SimplePopup::OnOpenPopupStart() {
  if (sheets_) sheets_->ComeOut();
  co_await Move(ShowTransformData, curtainAlpha_);
}
Task VX_SimplePopup::OnClosePopupStart() {
  if (sheets_) sheets_->GoBack();
  co_await Move(HideTransformData, 0);
}

// A window is opaque from its first frame to its last one. The words below it would shine through its own.
Task VX_SimplePopup::Move(TransformData to, float curtain) {
  const Ref<GameObject> contents = Contents();
  const Ref<Group> group = contents->Get<Group>();
  const bool comes = to.alphaTo > group->alpha;
  const bool isThere =
      contents->localScale == ScaleIn(to) && contents->localPosition == PlaceIn(to) && group->alpha == to.alphaTo;
  const float seconds = isThere ? 0 : to.duration;
  for (Tween& move : moves_) move.Stop();
  if (comes) group->alpha = to.alphaTo;
  moves_ = {Animate(contents, contents->localScale, ScaleIn(to), seconds, to.easing),
            Animate(contents, contents->localPosition, PlaceIn(to), seconds, to.easing)};
  if (curtain_) moves_.push_back(Animate(curtain_, curtain_->color.a, curtain, seconds, Ease::Linear));
  // Whoever knows the popup is in a hurry, and after half of the time it is nearly in its place.
  if (comes && seconds > 0) co_await Seconds(seconds / 2);
  else co_await moves_[0];
  group->alpha = to.alphaTo;
}

void VX_SimplePopup::OnChangedPopupActive(bool isActive) {
  if (curtain_) curtain_->Object()->SetActive(isActive);
}
}  // namespace VX
