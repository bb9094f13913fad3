// The last page before a live: the price, the speed of the notes, and the look of the stage. The unit marches along
// the band into the button that starts it.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/data/session/live_choices.h"
#include "game/screens/music/song_popups.h"
#include "game/ui/scene/scene_base.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class LiveReadyScreen : public InstantBehaviour<LiveReadyScreen>,
                        public VX::IOnActiveBegin,
                        public VX::IOnDeactiveBegin {
  FIELDS_OF(LiveReadyScreen, Component, song_, stage_, guest_, guestPicture_, guestName_, strength_, march_, members_,
            start_, rates_, times_, explanation_, energy_, item_, held_, rest_, minus_, cost_, rehearsal_, tickets_,
            targets_, ranks_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveBegin() override;
  Task OnDeactiveBegin() override;
  bool HasEnough() const { return rest() >= 0; }

 private:
  void Show();
  void ShowCost();
  void ShowRanks();
  int Needed() const;
  int rest() const;

  Ref<SongHead> song_;
  Ref<Text> stage_;
  Ref<GameObject> guest_;
  Ref<VX::VX_ImageCustom> guestPicture_;
  Ref<Text> guestName_, strength_;
  Ref<GameObject> march_;
  std::vector<Ref<Image>> members_;  // from left to right
  Ref<Button> start_;
  std::vector<Ref<Toggle>> rates_;  // as in CostRateType
  Ref<Text> times_, explanation_;
  Ref<Image> energy_;
  Ref<VX::VX_ImageCustom> item_;  // of the event, which its songs cost
  Ref<Ui::Digits> held_, rest_;
  Ref<GameObject> minus_;  // before the rest, when there is too little
  Ref<Text> cost_;
  Ref<Toggle> rehearsal_;
  Ref<Text> tickets_;  // that the player has; each rehearsal takes one
  Ref<Button> targets_;
  std::vector<Ref<Image>> ranks_;  // score, combo and clears
  ChoiceRow<LiveRate> rate_;
};
}  // namespace Live
