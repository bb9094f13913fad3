// Lists the automatic effects of a draw: a row for each card that has grown, and one for the cards that were sold.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/shop/gacha.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/master/queries/cards.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class GachaResultCard;
NAMES(GachaLotAutoEffect, None, LimitBreak, Practice, Sell, Protect)

struct GachaResultAutoEffectData {
  GachaLotAutoEffect AutoEffectType;
  int CardNo;  // of the card that has grown; 0 for those that were sold
};
namespace GachaDataUtility {
std::vector<GachaResultAutoEffectData> CreateResultAutoEffectDataList(const Api::SimpleResponseGachaLot& drawn);
// The drawn cards that were used up for it.
std::vector<Api::GachaLotResult> CreateUsedAutoEffectData(const Api::SimpleResponseGachaLot& drawn,
                                                          const GachaResultAutoEffectData& data);
}  // namespace GachaDataUtility

// A row. A touch unfolds it to a large picture and all values of the card.
class GachaResultAutoEffectCell : public Component {
  FIELDS_OF(GachaResultAutoEffectCell, Component, bar_, kind_, used_, usedText_, fold_, small_, image_, name_, before_,
            after_, gain_, way_, large_, picture_, lock_, title_, level_, largeWay_, factNames_, facts_, values_,
            skillName_, skillLevel_, skillText_)

 public:
  void SetUpCell(const Api::SimpleResponseGachaLot& drawn, const GachaResultAutoEffectData& data, bool isOpen);

 private:
  void ShowSold(const Api::CardSellInfo& info);
  void ShowGrown(const Api::PlayerCard& card);
  void ShowPractice(const Api::PlayerCard& card, const Api::CardStrengthenInfo& info);
  void ShowLimitBreak(const Api::PlayerCard& card, const Api::CardLimitBreakInfo& info);
  void ShowFacts(const std::vector<std::pair<std::string, std::string>>& facts);  // names and values
  void ShowWay(const Api::PlayerCard& card, int expBefore);
  void ShowValues(const Api::PlayerCard& card, int levelBefore, int limitBreakBefore);
  void ShowSkill(const Api::PlayerCard& card, int levelBefore);
  void Unfold(bool isOpen);

  Ref<Plate> bar_;
  Ref<Text> kind_;
  Ref<Button> used_;
  Ref<Text> usedText_;
  Ref<Toggle> fold_;

  Ref<GameObject> small_;  // the folded row
  Ref<VX::VX_ImageCustom> image_;
  Ref<Text> name_, before_, after_, gain_;
  Ref<GameObject> way_;  // to the next level

  Ref<GameObject> large_;  // the unfolded one
  Ref<VX::VX_ImageCustom> picture_;
  Ref<GameObject> lock_;
  Ref<Text> title_, level_;
  Ref<GameObject> largeWay_;
  std::vector<Ref<Text>> factNames_, facts_;  // the changes
  std::vector<Ref<Text>> values_;             // vocal, dance, visual, physical, mental and life
  Ref<Text> skillName_, skillLevel_, skillText_;
};

class GachaResultAutoEffectPopup : public LIVE_PopupBase {
  FIELDS_OF(GachaResultAutoEffectPopup, LIVE_PopupBase, row_, sold_, rows_)

 public:
  static void Show();  // about the last draw

 protected:
  void OnOpenBefore() override;

 private:
  Ref<GachaResultAutoEffectCell> row_, sold_;
  Ref<GameObject> rows_;
};

class GachaUsedAutoEffectPopup : public LIVE_PopupBase {
  FIELDS_OF(GachaUsedAutoEffectPopup, LIVE_PopupBase, title_, text_, card_, cards_)

 public:
  using LIVE_PopupBase::Open;
  void Open(GachaLotAutoEffect effect, const std::vector<Api::GachaLotResult>& used);

 private:
  Ref<Text> title_, text_;
  Ref<GachaResultCard> card_;
  Ref<GameObject> cards_;
};
}  // namespace Live
