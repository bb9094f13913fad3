// Actions for the widgets that all screens share: the menu bar, the header, badges and sliders.
#include "engine/machine.h"
#include "game/app/flow/widgets/animation_slider.h"
#include "game/app/flow/widgets/common_background.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/app/flow/widgets/common_header.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/app/flow/widgets/new_mark.h"
#include "game/app/flow/widgets/user_title.h"
#include "game/data/player/player_data_utility.h"
#include "game/ui/then.h"

namespace Live {
// ---- redrawing

template <class T> static Ref<T> PartOn(const Ref<GameObject>& object, const char* name) {
  if (!Assert(object, "refreshTargetGo is not set, Invalid.")) return nullptr;
  const Ref<T> part = object->Get<T>();
  Assert(part, "{0}: {1} is not found, Invalid.", object->name, name);
  return part;
}
// Redraws a part of the screen from the data as they are now.
ACTION(LIVE_IUIRefresh, Ref<GameObject> refreshTargetGo) {
  if (const auto part = PartOn<IUIRefresh>(refreshTargetGo, "IUIRefresh")) part->Refresh();
}
// Sends its event when the part is complete, to the state in which the machine is then. Without an event it finishes.
STAYING_ACTION(LIVE_IUIRefreshWaitComplete, Ref<GameObject> refreshTargetGo, EventName refreshCompleteEvent) {
  const auto part = PartOn<IUIRefreshWaitComplete>(refreshTargetGo, "IUIRefreshWaitComplete");
  if (!part) return Finish();
  if (!refreshCompleteEvent) return part->Refresh(While(this, [this] { Finish(); }));
  part->Refresh([machine = Ref<Machine>(&GetMachine()), refreshCompleteEvent] {
    if (machine) machine->Send(refreshCompleteEvent);
  });
}
// Finishes when the part is complete. When the state is left before, the rest is not redrawn.
STAYING_ACTION(LIVE_IUIRefreshAsync, Ref<GameObject> refreshTargetGo) {
  const auto part = PartOn<IUIRefreshAsync>(refreshTargetGo, "IUIRefreshAsync");
  if (!part) return Finish();
  StartTask(Then(part->RefreshAsync(), [this] { Finish(); }));
}

// ---- the menu bar and the header

// None when the screen has no bar.
static Ref<CommonFooter> Footer() {
  const Ref<CommonFooter> footer = CommonFooter::Instance();
  return footer && footer->CurrentFooterMode() != FooterMode::NONE ? footer : nullptr;
}
ACTION(LIVE_CommonFooterRefresh) {
  if (const auto footer = CommonFooter::Instance(); Assert(footer, "CommonFooter is null, Invalid.")) footer->Refresh();
}
ACTION(LIVE_CommonHeaderRefresh) {
  if (const auto header = CommonHeader::Instance(); Assert(header, "CommonHeader is null, Invalid.")) header->Refresh();
}
ACTION(LIVE_CommonBackGroundRefresh) {
  if (const auto page = CommonBackGround::Instance(); Assert(page, "CommonBackGround is null, Invalid."))
    page->Refresh();
}
ACTION(LIVE_UserTitleRefresh) {
  if (const auto title = UserTitle::Instance(); Assert(title, "UserTitle is null, Invalid.")) title->Refresh();
}
// Opens or closes the bar.
ACTION(LIVE_CommonFooter_SetActive, bool isFooterActive) {
  if (const auto footer = Footer()) isFooterActive ? footer->ActiveAnimation() : footer->DeactiveAnimation();
}
ACTION(LIVE_CommonFooter_Exist, EventName existEvent, EventName notExistEvent) {
  Send(Footer() ? existEvent : notExistEvent);
}
ACTION(LIVE_CommonFooter_GetState, Live::FooterState& footerState) {
  footerState = Footer() ? Footer()->CurrentFooterState() : FooterState::NONE;
}
ACTION(LIVE_CommonFooter_SetAlwaysActiveMode, Live::FooterMode footerMode) {
  if (const auto footer = CommonFooter::Instance()) footer->ChangeFooterMode(footerMode);
}

// Tells in which areas something is new for the player. `isPoint`: in any of them.
ACTION(LIVE_CommonFooter_SetNewIcon, bool& LiveNewIcon, bool& StoryNewIcon, bool& GachaNewIcon, bool& mainStoryNewIcon,
       bool& characterStoryNewIcon, bool& eventStoryNewIcon, bool& isPoint) {
  LiveNewIcon = CountNew(NewThings::Songs) > 0;
  mainStoryNewIcon = CountNew(NewThings::MainStories) > 0;
  eventStoryNewIcon = CountNew(NewThings::EventStories) > 0;
  characterStoryNewIcon = CountNew(NewThings::CharacterStories) > 0;
  StoryNewIcon = mainStoryNewIcon || eventStoryNewIcon || characterStoryNewIcon;
  GachaNewIcon = CountNew(NewThings::Scout) > 0;
  isPoint = (Player().IsUpdatedMusicPlayerData && LiveNewIcon) || StoryNewIcon || GachaNewIcon;
}
// Tells whether the player has anything that restores stamina.
ACTION(LIVE_CommonHeader_GetRecoveryItemCount, bool& IsHaveItem) {
  IsHaveItem = !PlayerDataUtility::GetItemDataList(ItemType::MaxStaminaRecovery).empty() ||
               !PlayerDataUtility::GetItemDataList(ItemType::StaminaRecovery).empty();
}

// ---- badges and sliders

// Hides the badge when there is nothing to count.
ACTION(LIVE_CountBadge_SetCount, OwnerObject _countBadgeObject, int _count) {
  _countBadgeObject.Get<CountBadge>()->SetCount(_count);
}

static Ref<AnimationSlider> SliderOn(const Ref<GameObject>& object) {
  return Assert(object, "animationSlider is not set, Invalid.") ? object->Get<AnimationSlider>() : nullptr;
}
// Moves the slider from one value to another.
ACTION(LIVE_AnimationSlider_Animate, Ref<GameObject> animationSlider, float AnimationFromValue,
       float AnimationToValue) {
  const auto slider = SliderOn(animationSlider);
  if (!slider) return;
  slider->AnimationFromValue = AnimationFromValue;
  slider->AnimationToValue = AnimationToValue;
  slider->Animate();
}
ACTION_NAME(LIVE_AnimationSlider_Animate_int, LIVE_AnimationSlider_Animate)  // whole numbers fit, too
// Moves the slider from 0 to its value.
ACTION(LIVE_AnimationSlider_Animate_0ToNowValue, Ref<GameObject> animationSlider) {
  const auto slider = SliderOn(animationSlider);
  if (!slider) return;
  slider->AnimationFromValue = 0;
  slider->AnimationToValue = slider->NowValue;
  slider->Animate();
}
// Shows the value at once.
ACTION(LIVE_AnimationSlider_Refresh, Ref<GameObject> animationSlider) {
  if (const auto slider = SliderOn(animationSlider)) slider->Refresh();
}
// Without `forceRefresh` the values are shown later.
ACTION(LIVE_AnimationSlider_SetValue, Ref<GameObject> animationSlider, float MaxValue, float MinValue, float NowValue,
       bool forceRefresh) {
  const auto slider = SliderOn(animationSlider);
  if (!slider) return;
  slider->MaxValue = MaxValue;
  slider->MinValue = MinValue;
  slider->NowValue = NowValue;
  if (forceRefresh) slider->Refresh();
}
ACTION_NAME(LIVE_AnimationSlider_SetValue_int, LIVE_AnimationSlider_SetValue)
}  // namespace Live
