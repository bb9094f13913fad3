// Lists of the player's cards for the views that machines draw. Each row has its card under the name "CardPair", and
// the values of the card under "CardParameter".
#include "game/data/master/queries/cards.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/card_teller.h"
#include "game/ui/lists/fsm_views.h"

namespace Live {
using VX::CommonRow, VX::VX_FsmScrollView, VX::VX_FsmScrollViewCell;
using SharedCard = std::shared_ptr<CardPair>;
// The action that builds the rows and the ones that read them share these keys, so both sides must
// change together.
static const Id kCard = "CardPair", kParameter = "CardParameter";

// The values are worked out once, when the list is built, and then travel with the row. A card
// that is strengthened later shows its new values here only after the list has been built again,
// while CardIn looks the card up afresh.
struct CardParameter {
  explicit CardParameter(const CardPair& card) {
    // Without a master card there is no rarity or skill to look up, so every value stays 0.
    if (!card.masterCard) return;
    Parameter = PlayerDataUtility::GetCardParam(card.playerCard, true, AttributeType::NONE);
    MaxLimitBreak = MasterCardBaseUtility::FindMaxLimitBreak(card.masterCard->CardRarity);
    MaxLevel = MasterCardBaseUtility::FindMaxLevel(card.masterCard->CardRarity);
    MaxSkillLevel = MasterCardBaseUtility::GetMaxSkillLevel(card.masterCard->SkillId);
  }
  // The braces set all parameters to 0, which the early return of the constructor relies on.
  MasterCardUtility::CardParameters Parameter{};  // by CardParameterType
  int MaxLimitBreak = 0, MaxLevel = 0, MaxSkillLevel = 0;
};
using SharedParameter = std::shared_ptr<CardParameter>;

// `datas`: variables whose present values all rows get, too.
ACTION(LIVE_FsmCardCommonData_CreateCardDataList, AttributeType _type, const std::vector<int>& _ignoreNoList,
       CardSortPriority _priority, bool _descendingOrder, CardEvolveNarrowPriority _evolvePriority,
       CardProtectNarrowPriority _protectPriority, CardSameNarrowPriority _samePriority, int _sameCheckCardId,
       std::optional<RarityBitFlg> _rarityFlgs, bool _StrengthenMax, bool _limitbreakMax,
       const std::vector<AnyValue>& _datas, int& _count, std::vector<CommonRow>& _dataList) {
  // Without _rarityFlgs the search takes all rarities. The order of the result becomes the order
  // of the rows, so _priority and _descendingOrder decide what the view shows first.
  const std::vector<CardPair> cards =
      UnitUtility::FindCards({.Attribute = _type,
                              .RarityFlgs = _rarityFlgs.value_or(UnitUtility::allRarities),
                              .EvolveFlg = _evolvePriority,
                              .ProtectFlg = _protectPriority,
                              .CheckSameCardId = _sameCheckCardId,
                              .SameFlg = _samePriority,
                              .ContainStrengthenMax = _StrengthenMax,
                              .ContainLimitBreakMax = _limitbreakMax},
                             _ignoreNoList, _priority, _descendingOrder);
  _count = int(cards.size());
  // The variable may still hold the rows of an earlier search; without this the new ones would be
  // added behind them.
  _dataList.clear();
  for (const CardPair& card : cards) {
    // The size is taken before the row is added, so each row gets its own position, counted from
    // 0: the third one gets 2. The reference is good until the next emplace_back, which may move
    // the elements of the vector.
    const CommonRow& row = _dataList.emplace_back(std::make_shared<VX::CommonData>(int(_dataList.size())));
    // The row gets its own copy of the card, because `cards` ends with this action while the rows
    // live on in the variable.
    row->dic.Add(kCard, SharedCard(std::make_shared<CardPair>(card)));
    row->dic.Add(kParameter, SharedParameter(std::make_shared<CardParameter>(card)));
    // The name of the variable becomes the key in the row. The value is the one at this moment,
    // the same for all rows, and later changes of the variable need a new list.
    for (const AnyValue& data : _datas) row->dic.Add(data.VariableName(), *data);
  }
}

// ---- a card of a list

// As the player has it now. Empty, with an entry in the log, if the row has none, or the player no longer has it.
static CardPair CardIn(const CommonRow& row) {
  // A null row and a row without a card end in the same way, so the callers can pass on null when
  // their cell or view is missing.
  const SharedCard card = row ? row->dic.GetValue(kCard).As<SharedCard>() : nullptr;
  if (!Assert(card, "the row has no card")) return {};
  // The copy in the row serves just for its CardNo. The card itself is looked up again, so changes
  // since the list was built are seen.
  const Api::PlayerCard* const now = PlayerDataUtility::FindPlayerCard(card->playerCard.CardNo);
  return Assert(now, "the player no longer has the card") ? CardPair(*now) : CardPair();
}

namespace {
class CardDataTeller : public CardTeller {
  FIELDS_OF(CardDataTeller, CardTeller)

 protected:
  // Tell is called even if CardIn gives an empty pair, so a missing card is told as an empty one
  // and doesn't leave the variables untouched.
  void TellRow(const CommonRow& row) const { Tell(CardIn(row)); }
};
class CardValuesTeller : public Action {
  FIELDS_OF(CardValuesTeller, Action, _maxLimitBreak, _maxLevel, _maxSkillLevel, _vocalParam, _danceParam, _visualParam,
            _physicalParam, _mentalParam, _lifeParam, _TotalParam)

 protected:
  void TellRow(const CommonRow& row) const {
    const SharedParameter values = row ? row->dic.GetValue(kParameter).As<SharedParameter>() : nullptr;
    // Unlike CardDataTeller, this one writes nothing when the row has no values.
    if (!Assert(values, "the row has no values of a card")) return;
    _maxLimitBreak = values->MaxLimitBreak;
    _maxLevel = values->MaxLevel;
    _maxSkillLevel = values->MaxSkillLevel;
    const Out<int>* const outputs[] = {&_vocalParam,  &_danceParam, &_visualParam, &_physicalParam,
                                       &_mentalParam, &_lifeParam,  &_TotalParam};
    // The order of `outputs` must follow CardParameterType from its value 1 on; the value 0 is
    // skipped. So _vocalParam gets Parameter[1] and _TotalParam, the seventh, gets Parameter[7]. A
    // new output in the middle would shift all that follow.
    for (size_t i = 0; i < std::size(outputs); ++i) *outputs[i] = values->Parameter[i + 1];
  }

 private:
  Out<int> _maxLimitBreak, _maxLevel, _maxSkillLevel, _vocalParam, _danceParam, _visualParam, _physicalParam,
      _mentalParam, _lifeParam, _TotalParam;
};

// The row stands in a list, in a cell, or in a view. `Teller` tells about its card.
template <class Teller> class FromList final : public Teller {
  FIELDS_OF(FromList, Teller, _dataList, _arrayIndex)
  In<std::vector<CommonRow>> _dataList;
  In<int> _arrayIndex;

  Action::After OnEnter() override {
    // A copy of the vector, which shares the rows themselves, so they stay alive while the card is
    // told.
    const std::vector<CommonRow> rows = *_dataList;
    const int index = *_arrayIndex;
    // An index outside the list is passed over without an entry in the log, and the variables keep
    // their values. `this->` is needed because TellRow comes from a base that depends on the
    // template parameter.
    if (index >= 0 && size_t(index) < rows.size()) this->TellRow(rows[size_t(index)]);
    return Action::Finished;
  }
};
template <class Teller> class FromCell final : public Teller {
  FIELDS_OF(FromCell, Teller, _cell)
  OwnerObject _cell;

  Action::After OnEnter() override {
    const Ref<VX_FsmScrollViewCell> cell = _cell.Get<VX_FsmScrollViewCell>();
    // A missing cell becomes a null row, which TellRow reports in the log.
    this->TellRow(cell ? cell->InData() : nullptr);
    return Action::Finished;
  }
};
template <class Teller> class FromView final : public Teller {
  FIELDS_OF(FromView, Teller, _scrollView, _dataIndex)
  OwnerObject _scrollView;
  In<int> _dataIndex;

  Action::After OnEnter() override {
    const Ref<VX_FsmScrollView> view = _scrollView.Get<VX_FsmScrollView>();
    // The index is handed to the view as it is; any check of its range is up to FindRow.
    this->TellRow(view ? view->FindRow(*_dataIndex) : nullptr);
    return Action::Finished;
  }
};
using LIVE_FsmCardCommonData_GetCardData = FromList<CardDataTeller>;
using LIVE_FsmCardCommonData_GetCardDataByScrollViewCell = FromCell<CardDataTeller>;
using LIVE_FsmCardCommonData_GetCardDataByScrollView = FromView<CardDataTeller>;
using LIVE_FsmCardCommonData_GetCardParameter = FromList<CardValuesTeller>;
using LIVE_FsmCardCommonData_GetCardParameterByScrollViewCell = FromCell<CardValuesTeller>;
using LIVE_FsmCardCommonData_GetCardParameterByScrollView = FromView<CardValuesTeller>;
// Each alias joins one place where a row is found with one way to tell about it, so a new source
// or a new teller needs its aliases and its registrations here.
REGISTER(LIVE_FsmCardCommonData_GetCardData)
REGISTER(LIVE_FsmCardCommonData_GetCardDataByScrollViewCell)
REGISTER(LIVE_FsmCardCommonData_GetCardDataByScrollView)
REGISTER(LIVE_FsmCardCommonData_GetCardParameter)
REGISTER(LIVE_FsmCardCommonData_GetCardParameterByScrollViewCell)
REGISTER(LIVE_FsmCardCommonData_GetCardParameterByScrollView)
}  // namespace

// In the order in which the view shows them.
ACTION(LIVE_FsmCardCommonData_GetCardNoListByScrollView, OwnerObject _scrollView, std::vector<int>& _cardNoList) {
  _cardNoList.clear();
  for (const CommonRow& row : _scrollView.Get<VX_FsmScrollView>()->Rows()) {
    // Null rows are skipped quietly and rows without a card are logged, so the list can be shorter
    // than the view, and positions in the two needn't match.
    if (!row) continue;
    const SharedCard card = row->dic.GetValue(kCard).As<SharedCard>();
    // The number is taken from the copy in the row, without asking whether the player still has
    // the card.
    if (Assert(card, "the row has no card")) _cardNoList.push_back(card->playerCard.CardNo);
  }
}
}  // namespace Live
