// Everything that a draw has given, as tiles that come alive one after the other.
#pragma once

#include "engine/canvas.h"
#include "game/api/records/shop/gacha.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/screens/gacha/gacha_info_view.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class GachaResultCard : public Component {
  FIELDS_OF(GachaResultCard, Component, image_, frame_, attribute_, rarity_, newIcon_, shade_, label_, lock_)

 public:
  void Activate(const Api::GachaLotResult& result);
  void Come(float after);                                                         // hidden until then
  static void Spread(const std::vector<Ref<GachaResultCard>>& cards, vec2 step);  // five in a row
  const std::optional<Api::GachaLotResult>& InData() const { return inData_; }

 private:
  Ref<VX::VX_ImageCustom> image_;
  Ref<Image> frame_, attribute_, rarity_;
  Ref<GameObject> newIcon_;
  Ref<GameObject> shade_;  // over cards that have been used up
  Ref<Text> label_;        // tells how
  Ref<GameObject> lock_;   // on one that was locked at once
  std::optional<Api::GachaLotResult> inData_;
};

class GachaResultScreen : public InstantBehaviour<GachaResultScreen>, public IUIRefresh, public VX::IOnActivated {
  FIELDS_OF(GachaResultScreen, Component, resultCardBase_, cards_, view_, report_, reportText_, purse_, points_)

 public:
  void Start() override;
  void Refresh() override;
  void OnActivated() override;

 private:
  void Open(const Api::GachaLotResult& result);  // shows the player's new card

  Ref<GachaResultCard> resultCardBase_;
  Ref<GameObject> cards_;
  Ref<GachaInfoViewDataManager> view_;  // draws again
  Ref<Button> report_;
  Ref<Text> reportText_;
  Ref<GameObject> purse_, points_;  // one coin of the price of such a draw
  std::vector<Ref<GachaResultCard>> cachedCardList_;
};

namespace GachaUtility {
bool IsExecutedAutoEffect(const Api::GachaLotResult& result);  // the card was used up
}  // namespace GachaUtility
}  // namespace Live
