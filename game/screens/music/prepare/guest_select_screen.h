// The players who can help in the live. The card of the chosen one is shown large, and the band leads to his row.
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/api/records/data/players.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/screens/music/song_popups.h"
#include "game/ui/digits.h"
#include "game/ui/effects/band.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/scene/scene_base.h"
#include "game/ui/sheets.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class GuestCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(GuestCell, VX_ScrollViewCellBase, picture_, attribute_, name_, level_, title_, friend_, heart_, points_,
            chosen_)

 public:
  void Show(const Api::PlayerGuestSummary& guest, bool isChosen);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> attribute_;
  Ref<Text> name_, level_;
  Ref<VX::VX_ImageCustom> title_;
  Ref<Text> friend_;
  Ref<VX::VX_ImageCustom> heart_;  // the sign of friend points
  Ref<Text> points_;
  Ref<GameObject> chosen_;  // the colored sheets below the row
};

class GuestView : public VX::VX_ScrollViewBase<GuestCell, Api::PlayerGuestSummary> {
  FIELDS_OF(GuestView, VX_ScrollViewBase)

 public:
  int chosen = -1;

 private:
  void SetTheContents(GuestCell& cell, int index, const Api::PlayerGuestSummary& guest) override {
    cell.Show(guest, index == chosen);
  }
};

class GuestSelectScreen : public InstantBehaviour<GuestSelectScreen>, public VX::IOnActiveBegin {
  FIELDS_OF(GuestSelectScreen, Component, song_, guests_, waiting_, empty_, band_, card_, profile_, next_)

 public:
  struct Card {
    Ref<GameObject> panel;
    Ref<VX::VX_ImageCustom> picture, previous;  // one fades into the other
    Ref<Image> rarity;
    Ref<Text> name;
    Ref<Ui::Digits> level;
    Ref<Image> skill;
    Ref<Text> skillName, skillText, leaderName, leaderText;
    FIELDS(Card, panel, picture, previous, rarity, name, level, skill, skillName, skillText, leaderName, leaderText)
  };

  void Show(std::vector<Api::PlayerGuestSummary> guests);
  void Awake() override;
  Task OnActiveBegin() override;
  void LateUpdate() override;

 private:
  void ShowChosen();
  void ShowCard(const Api::PlayerGuestSummary& guest);

  Ref<SongHead> song_;
  Ref<GuestView> guests_;
  Ref<GameObject> waiting_, empty_;
  Ref<Ui::Band> band_;
  Card card_;
  Ref<Button> profile_, next_;
  float bandY_ = 0;  // follows the chosen row
};
}  // namespace Live
