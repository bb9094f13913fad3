// The second page of the result: experience, money, cards, items, and the guest, who can become a friend.
#pragma once

#include "engine/button.h"
#include "engine/stroke.h"
#include "engine/text.h"
#include "game/live/screens/result/result_data.h"
#include "game/ui/counter.h"
#include "game/ui/digits.h"
#include "game/ui/lists/slide_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
// One page of items, which appear like the notes of a tune.
struct ResultSlideViewData {
  static constexpr size_t MaxItemCountInCell = 10;
  std::vector<Api::PlayerLiveRewardItem> ItemList;
  static std::vector<ResultSlideViewData> PagesOf(const std::vector<Api::PlayerLiveRewardItem>& items);  // at least one
};

class ResultSlideViewCell : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(ResultSlideViewCell, VX::VX_SlideViewContentsBase, items_)

 public:
  void SetUpData(const ResultSlideViewData& data);
  void InitAnimator();  // hides the items until StartAnimator
  Task StartAnimator();

 private:
  std::vector<Ref<GameObject>> items_;
  size_t count_ = 0;
};

class ResultSlideView : public VX::VX_SlideViewDataLayout<ResultSlideViewCell, ResultSlideViewData> {
  FIELDS_OF(ResultSlideView, VX_SlideViewDataLayout, PrevButton, NextButton)

 public:
  Ref<Button> PrevButton, NextButton;
  void Awake() override;
  bool hidesItems = false;  // pages that are shown for the first time come without items

 protected:
  void SetUpContents(ResultSlideViewCell& page, const ResultSlideViewData& data) override;
  void OnFocused(int currentIndex) override;
};

class ResultRewards : public Component {
  FIELDS_OF(ResultRewards, Component, level_, exp_, ring_, expGained_, money_, moneyGained_, friendPoints_,
            friendPointsGained_, cards_, cardsGained_, items_, guest_, guestPicture_, guestTitle_, guestName_,
            guestLevel_, cardLevel_, friendButton_, friendText_)

 public:
  void Fill(const ResultData& data);
  void Awake() override;
  void OnEnable() override;

 private:
  void FillGuest(const Api::PlayerGuest& guest);
  void OnClickGuestButton();
  void OnClickGuestOkButton(ExecResult result);

  Ref<Ui::Digits> level_;
  Ref<Text> exp_;
  Ref<Stroke> ring_;
  Ref<Text> expGained_, moneyGained_, friendPointsGained_, cards_, cardsGained_;
  Ref<Ui::Counter> money_, friendPoints_;
  Ref<ResultSlideView> items_;

  Ref<GameObject> guest_;
  Ref<VX::VX_ImageCustom> guestPicture_, guestTitle_;
  Ref<Text> guestName_, guestLevel_;
  Ref<Ui::Digits> cardLevel_;
  Ref<Button> friendButton_;
  Ref<Text> friendText_;
  std::optional<Api::PlayerGuest> guestData_;
  int moneys_[2] = {}, points_[2] = {};  // before and after the live
  bool isCardWithoutRoom_ = false;       // the player has still to be told where it is
};
}  // namespace Live::InGame
