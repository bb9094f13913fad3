// Actions that read the master data of cards and skills. If a row is missing, the variables keep their values.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/master/queries/card_search.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/common.h"
#include "game/data/master/queries/skills.h"
#include "game/data/master/queries/strengthening.h"
#include "game/ui/widgets/radar_chart.h"

namespace Live {
using enum CardParameterType;

// All variables are written together or not at all, since the only way out is before the first of
// them. Whether the card has evolved is derived from its rarity alone.
ACTION(LIVE_MasterCard_GetData, int _cardId, RarityType& _Rarity, bool& _Evolve, int& _AfterEvolveCardId,
       int& _characterId, std::string& _name, AttributeType& _attribute, int& _skillId, int& _leaderSkillId,
       int& _voiceId) {
  const MasterCard* card = MasterCardUtility::FetchMasterCard(_cardId);
  if (!card) return;
  _Rarity = RarityType(card->CardRarity);
  _Evolve = MasterCardUtility::AlreadyEvolve(card->CardRarity);
  _AfterEvolveCardId = card->AfterEvolveId;
  _characterId = card->CharacterId;
  _name = card->CardName();
  _attribute = AttributeType(card->Attribute);
  _skillId = card->SkillId;
  _leaderSkillId = card->LeaderSkillId;
  _voiceId = card->VoiceId;
}
ACTION(LIVE_MasterCard_GetBeforeEvolveCardId, int _cardId, int& _beforeEvolveVardId) {
  if (const MasterCard* card = MasterCardUtility::FetchBeforeEvolveMasterCard(_cardId))
    _beforeEvolveVardId = card->CardId;
}
ACTION(LIVE_MasterCard_GetNCardId, int _characterId, int& _cardId) {
  // Written without a check, so the variable takes whatever the search returns, also for an idol
  // who has no such card.
  _cardId = MasterCardUtility::GetNCardId(_characterId);
}

// ---- lists

// Without an idol or an attribute, the list contains all of them.
ACTION(LIVE_MasterCard_GetCardIdList, int _CharacterId, AttributeType _AttributeType, std::vector<int>& _cardIdList,
       int& _count) {
  // Replaces the whole list, so nothing remains from an earlier search. If no card fits, the list
  // is empty and the count 0.
  _cardIdList = MasterCardUtility::FindCardIds(_CharacterId, _AttributeType);
  _count = int(_cardIdList.size());
}
// `rarity` is the sum of those that are wanted.
ACTION(LIVE_MasterCard_GetCardIdListOption, int _CharacterId, AttributeType _AttributeType, RarityBitFlg _rarity,
       std::vector<int>& _cardIdList, int& _count) {
  _cardIdList = MasterCardUtility::FindCardIds(_CharacterId, _AttributeType, _rarity);
  _count = int(_cardIdList.size());
}

// ---- growth

ACTION(LIVE_MasterCard_GetMaxLevel, int _cardId, int& _maxLevel) {
  // The limit depends on the rarity, so the card is only read to find that out. The next action
  // does the same, while the highest skill level follows from the card's skill.
  if (const MasterCard* card = MasterCardUtility::FetchMasterCard(_cardId))
    _maxLevel = MasterCardBaseUtility::FindMaxLevel(card->CardRarity);
}
ACTION(LIVE_MasterCard_GetMaxLimitBreak, int _cardId, int& _limitBreak) {
  if (const MasterCard* card = MasterCardUtility::FetchMasterCard(_cardId))
    _limitBreak = MasterCardBaseUtility::FindMaxLimitBreak(card->CardRarity);
}
ACTION(LIVE_MasterCard_GetMaxSkillLevel, int _cardId, int& _maxSkillLevel) {
  if (const MasterCard* card = MasterCardUtility::FetchMasterCard(_cardId))
    _maxSkillLevel = MasterCardBaseUtility::GetMaxSkillLevel(card->SkillId);
}

// The gauge shows how much of the way to the next level is done, from 0 to 1.
ACTION(LIVE_MasterCardExp_GetLevel, RarityType _rarity, int _exp, int& _level, int& _nextNeedExp, bool& _isMaxLevel,
       float& _expGaugePercent) {
  // Levels, limits and points are all looked up for this one rarity, as each rarity can have its
  // own table of points.
  const int rarity = int(_rarity), last = MasterCardBaseUtility::FindMaxLevel(rarity);
  _level = MasterCardExpUtility::GetLevel(rarity, _exp);
  _isMaxLevel = _level == last;
  // These are the values for the last level. They are set first so that the return below leaves
  // them complete, and because there is no next level whose points could be read.
  _nextNeedExp = 0;
  _expGaugePercent = 1;
  if (_level >= last) return;
  const int current = MasterCardExpUtility::GetExp(rarity, _level),
            next = MasterCardExpUtility::GetExp(rarity, _level + 1);
  // Points are totals since level 1, not since the current level. With 100 for this level, 300 for
  // the next and 250 collected, 50 are missing and the gauge shows 1 - 50 / 200 = 0.75.
  _nextNeedExp = next - _exp;
  // Two levels with the same total would lead to a division by zero, so the gauge is empty then.
  _expGaugePercent = next == current ? 0 : 1 - float(_nextNeedExp) / float(next - current);
}

// Keeps the fixed arguments in one place, so that the numbers and the chart are computed alike.
// The chart also passes null when it has no card.
static MasterCardUtility::CardParameters ParametersOf(const MasterCard* card, int level, int limitBreak) {
  return MasterCardUtility::CardParameter(card, level, true, limitBreak, AttributeType::NONE);
}
ACTION(LIVE_MasterCard_GetParameter, int _cardId, int _level, int _limitBreak, int& _maxLevel, int& _vocalParam,
       int& _danceParam, int& _visualParam, int& _physicalParam, int& _mentalParam, int& _lifeParam, int& _TotalParam) {
  const MasterCard* card = MasterCardUtility::FetchMasterCard(_cardId);
  if (!card) return;
  // The result is indexed by CardParameterType. The total is read from it like the others and not
  // added up here.
  const auto values = ParametersOf(card, _level, _limitBreak);
  _maxLevel = MasterCardBaseUtility::FindMaxLevel(card->CardRarity);
  _vocalParam = values[size_t(Vocal)];
  _danceParam = values[size_t(Dance)];
  _visualParam = values[size_t(Visual)];
  _physicalParam = values[size_t(Physical)];
  _mentalParam = values[size_t(Mental)];
  _lifeParam = values[size_t(Life)];
  _TotalParam = values[size_t(All)];
}
// The chart is full where the card would be best at its highest level.
ACTION(LIVE_MasterCard_SetParamGraph, int _cardId, int _cardLevel, int _cardLimitBreak, Ref<GameObject> _Radar) {
  // The chart is optional, and without it nothing is drawn. A card number of 0 is not looked up,
  // and the chart is then set from the values for no card.
  const Ref<VX::VX_RadarChart> chart = _Radar ? _Radar->Get<VX::VX_RadarChart>() : nullptr;
  const MasterCard* card = _cardId ? MasterCardUtility::FetchMasterCard(_cardId) : nullptr;
  if (!chart) return;
  // The order gives each parameter its corner, Dance at index 0 and Visual at 4, whatever the
  // order of the enumeration is. The loop at the end counts to five and has to change together
  // with this list.
  constexpr CardParameterType corners[] = {Dance, Vocal, Mental, Physical, Visual};
  const auto values = ParametersOf(card, _cardLevel, _cardLimitBreak);
  // Stays -1 without a card. Otherwise it becomes the largest of the five values that the card has
  // at its highest level with the limit break given. If these were 40, 60, 50, 30 and 20, all
  // corners would be measured against 60, so that they can be compared with each other. Life and
  // the total do not count.
  int best = -1;
  if (card) {
    const auto grown = ParametersOf(card, MasterCardBaseUtility::FindMaxLevel(card->CardRarity), _cardLimitBreak);
    for (const CardParameterType corner : corners) best = std::max(best, grown[size_t(corner)]);
  }
  using MasterCommonUtility::GetParamGraph;
  for (int i = 0; i < 5; ++i)
    chart->SetVerticesPercentage(
        i, GetParamGraph(MasterCommonUtility::ParamGraphMaxType::Memory, values[size_t(corners[i])], best));
}

// Rates are fractions: 0.05 is five percent.
ACTION(LIVE_MasterLimitBreakTable_GetData, RarityType _rarity, int _limitBreakCount, float& _friendshipRate,
       float& _moneyRate, float& _playerExpRate, float& _dropRateNormal, float& _dropRateRare, float& _dropRate,
       float& _statusCorrectionRate) {
  // Rarity and count must both match a row exactly. There is no fallback to a lower count, and
  // without a row all rates keep their values.
  const auto row =
      MasterDataDatabase::FetchOne<&MasterLimitBreakTable::CardRarity, &MasterLimitBreakTable::LimitBreakCount>(
          int(_rarity), _limitBreakCount);
  if (!Assert(row, "masterLimitBreakTable is null")) return;
  const auto rate = [](int value) { return float(MasterLimitBreakTableUtility::ConvertMasterRateToValue(value)); };
  _friendshipRate = rate(row->RateFriendship);
  _moneyRate = rate(row->RateMoney);
  _playerExpRate = rate(row->RatePlayerExp);
  _dropRateNormal = rate(row->DropRateNormal);
  _dropRateRare = rate(row->DropRateRare);
  // Adds the fractions after they are converted: 0.05 and 0.02 give 0.07.
  _dropRate = _dropRateNormal + _dropRateRare;
  _statusCorrectionRate = rate(row->RateStatus);
}

// What it takes to evolve. `count` is the number of places that a list has for materials, also when some are free.
ACTION(LIVE_MasterEvolveTable_GetData, RarityType _rarity, AttributeType _attribute,
       std::vector<std::string>& _nameList, std::vector<int>& _countList, std::vector<int>& _idList, int& _count) {
  // Emptied before the row is looked up, so here a missing row does not leave older values. The
  // lists are then empty and the count is still 4.
  _nameList.clear();
  _countList.clear();
  _idList.clear();
  _count = 4;
  const MasterEvolveTable* row = MasterEvolveTableUtility::FindMasterEvolveTable(int(_rarity), int(_attribute));
  if (!row) return;
  for (const auto& [id, count] : {std::pair(row->MaterialId1, row->MaterialCount1),
                                  {row->MaterialId2, row->MaterialCount2},
                                  {row->MaterialId3, row->MaterialCount3},
                                  {row->MaterialId4, row->MaterialCount4}}) {
    // A place is free if its id or its amount is 0. A material without a row of its own is passed
    // over as well.
    const MasterEvolveMaterial* material =
        id && count ? MasterEvolveMaterialUtility::FetchMasterEvolveMaterial(id) : nullptr;
    if (!material) continue;
    // Added together, so that the same index means the same material in all three lists. Places
    // with the ids 10, 0, 12 and 0 and the amounts 3, 0, 1 and 0 give the ids 10 and 12 with 3 and
    // 1, without gaps.
    _nameList.push_back(material->MaterialName());
    _countList.push_back(count);
    _idList.push_back(id);
  }
}

// ---- skills

ACTION(LIVE_MasterSkill_GetData, int _skillId, std::string& _name, std::string& _text, SkillCategory& _skillCategory,
       int& _probabilityId) {
  // As with cards, an unknown skill ends the action before any variable is written.
  const MasterSkill* skill = MasterSkillUtility::FetchMasterSkill(_skillId);
  if (!skill) return;
  _name = skill->SkillName();
  _text = skill->SkillText();
  _skillCategory = SkillCategory(skill->SkillCategory);
  _probabilityId = skill->ProbabilityId;
}
ACTION(LIVE_MasterLeaderSkill_GetData, int _skillId, std::string& _name, std::string& _text,
       LeaderSkillCategory& _skillCategory, AttributeType& _skillAttribute) {
  const MasterLeaderSkillReadable skill = MasterLeaderSkillUtility::FetchMasterLeaderSkillReadable(_skillId);
  // The result is an object and not a pointer, so a missing row shows only in its Master. It has
  // to be checked before the texts are read. Category and attribute come from methods of the
  // result and not straight from the row.
  if (!skill.Master) return;
  _name = skill.Master->LeaderSkillName();
  _text = skill.Master->LeaderSkillText();
  _skillCategory = skill.Category();
  _skillAttribute = skill.GetAttribute();
}
}  // namespace Live
