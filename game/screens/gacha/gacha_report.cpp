#include "game/screens/gacha/gacha_report.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/card_rules.h"
#include "game/data/master/queries/skills.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/gacha/gacha_result.h"
#include "game/screens/gacha/gacha_setting.h"
#include "game/screens/idols.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(GachaResultAutoEffectCell)
REGISTER(GachaResultAutoEffectPopup)
REGISTER(GachaUsedAutoEffectPopup)

using Api::GachaLotResult, Api::SimpleResponseGachaLot;
using LimitBreakData = SimpleResponseGachaLot::LimitBreakData;
using enum GachaLotAutoEffect;
static std::string WithRise(int after, int rise) {
  return rise > 0 ? Format("{0:N0}<color=#0b7f64>+{1}</color>", after, rise) : Format("{0:N0}", after);
}

// ---- the rows

std::vector<GachaResultAutoEffectData> GachaDataUtility::CreateResultAutoEffectDataList(
    const SimpleResponseGachaLot& drawn) {
  const auto has = [&](GachaLotAutoEffect effect) {
    return std::ranges::count(drawn.LotResultList, int(effect), &GachaLotResult::AutoEffect) > 0;
  };
  std::vector<GachaResultAutoEffectData> rows;
  if (has(LimitBreak))
    for (const auto& card : drawn.CardLimitBreakDataList)
      if (card.Info && PlayerDataUtility::FindPlayerCard(card.CardNo)) rows.push_back({LimitBreak, card.CardNo});
  const int base = GachaSettingUtility::GachaSettingData().AutoStrengthenBaseCardNo();
  if (has(Practice) && drawn.CardStrengthenInfo && base) rows.push_back({Practice, base});
  if (has(Sell) && drawn.CardSellInfo) rows.push_back({Sell, 0});
  return rows;
}
std::vector<GachaLotResult> GachaDataUtility::CreateUsedAutoEffectData(const SimpleResponseGachaLot& drawn,
                                                                       const GachaResultAutoEffectData& data) {
  // Each copy breaks one limit, that of the card which has gone furthest and still goes on.
  std::vector<LimitBreakData> growing = drawn.CardLimitBreakDataList;
  const auto userOf = [&](const GachaLotResult& copy) {
    const MasterCard* const card = MasterCardUtility::FetchMasterCard(copy.Id);
    LimitBreakData* user = nullptr;
    for (LimitBreakData& one : growing) {
      const int own = PlayerDataUtility::FindPlayerCardId(one.CardNo);
      if (!card || !own || !one.Info || !CardRules::IsCopy(*card, own)) continue;
      const auto& [now, end] = *one.Info;
      if (now < end && (!user || now > user->Info->BeforeLimitBreak)) user = &one;
    }
    return user ? ++user->Info->BeforeLimitBreak, user->CardNo : 0;
  };
  std::vector<GachaLotResult> used;
  for (const GachaLotResult& result : drawn.LotResultList)
    if (result.Type == int(ItemType::Card) && result.AutoEffect == int(data.AutoEffectType) &&
        (data.AutoEffectType != LimitBreak || userOf(result) == data.CardNo))
      used.push_back(result);
  return used;
}

// ---- a row

void GachaResultAutoEffectCell::SetUpCell(const SimpleResponseGachaLot& drawn, const GachaResultAutoEffectData& data,
                                          bool isOpen) {
  constexpr const char* kinds[] = {"", "WRD70050004", "WRD70050002", "WRD70050012"};
  const std::vector<GachaLotResult> used = GachaDataUtility::CreateUsedAutoEffectData(drawn, data);
  constexpr size_t lines[] = {0, 0, 3, 2};
  bar_->color = Look::lines[lines[size_t(data.AutoEffectType)]];
  kind_->text = TextOf(kinds[size_t(data.AutoEffectType)]);
  usedText_->Say("WRD70070050", {std::to_string(used.size())});
  used_->Clicked.Add(this, [=, effect = data.AutoEffectType] {
    VX::VX_UI_PopupManager::CreateOncePopup<GachaUsedAutoEffectPopup>("dialogs/gacha-used")->Open(effect, used);
  });
  way_->Parent()->SetActive(data.AutoEffectType == Practice);
  if (data.AutoEffectType == Sell) {
    ShowSold(*drawn.CardSellInfo);
  } else {
    const Api::PlayerCard& card = *PlayerDataUtility::FindPlayerCard(data.CardNo);
    ShowGrown(card);
    const auto& broken = drawn.CardLimitBreakDataList;
    if (data.AutoEffectType == Practice) ShowPractice(card, *drawn.CardStrengthenInfo);
    else ShowLimitBreak(card, *std::ranges::find(broken, data.CardNo, &LimitBreakData::CardNo)->Info);
  }
  Object()->SetActive(true);
  if (isOpen && fold_->isUsable) fold_->SetOn(true);
}
void GachaResultAutoEffectCell::ShowSold(const Api::CardSellInfo& info) {
  ImageUtility::LoadAsset(image_, ImageUtility::ImageType::item_m, {int(ItemType::Money), 1});
  name_->text = Format("+{0:N0}", info.AfterMoney - info.BeforeMoney);
  before_->text = Format("{0:N0}", info.BeforeMoney);
  after_->text = Format("{0:N0}", info.AfterMoney);
}
void GachaResultAutoEffectCell::ShowGrown(const Api::PlayerCard& card) {
  const MasterCard& master = *MasterCardUtility::FetchMasterCard(card.CardId);
  ImageUtility::LoadAsset(image_, ImageUtility::ImageType::card_sqm, {card.CardId});
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {card.CardId});
  lock_->SetActive(card.ProtectFlag);
  name_->text = master.CardName();
  title_->text = Format("{0}　<size=18>{1}</size>", master.CardName(), Idols::NameOf(master.CharacterId));
  level_->text =
      Format("Lv.<size=26>{0}</size> /{1}", card.Level, MasterCardBaseUtility::FindMaxLevel(master.CardRarity));
  fold_->Changed.Add(this, &GachaResultAutoEffectCell::Unfold);
}
void GachaResultAutoEffectCell::ShowPractice(const Api::PlayerCard& card, const Api::CardStrengthenInfo& info) {
  before_->text = Format("Lv.{0}", info.BeforeLevel);
  after_->text = Format("Lv.{0}", info.AfterLevel);
  gain_->text = Format("+{0:N0} EXP", info.AfterExp - info.BeforeExp);
  ShowFacts({{TextOf("WRD70050017"), Format("{0} → {1}", info.BeforeLevel, info.AfterLevel)},
             {"EXP", Format("+{0:N0}", info.AfterExp - info.BeforeExp)}});
  ShowWay(card, info.BeforeLevel == info.AfterLevel ? info.BeforeExp : 0);
  ShowValues(card, info.BeforeLevel, card.LimitBreak);
  ShowSkill(card, info.BeforeSkillLevel);
}
void GachaResultAutoEffectCell::ShowLimitBreak(const Api::PlayerCard& card, const Api::CardLimitBreakInfo& info) {
  const int rarity = MasterCardUtility::FetchMasterCard(card.CardId)->CardRarity;
  const auto [before, after] = std::pair(info.BeforeLimitBreak, info.AfterLimitBreak);
  before_->text = std::to_string(before);
  after_->text = Format("{0} /{1}", after, MasterCardBaseUtility::FindMaxLimitBreak(rarity));
  gain_->text = "";
  using namespace MasterLimitBreakTableUtility;
  const MasterLimitBreakTable from = FetchMasterLimitBreakTable(rarity, before),
                              to = FetchMasterLimitBreakTable(rarity, after);
  const auto rate = [](int now, int then) {
    return Format(TextOf("WRD80002055"), ConvertMasterRateToText(now), ConvertMasterRateToText(now - then));
  };
  ShowFacts(
      {{TextOf("WRD70050004"), Format("{0} → {1}", before, after)},
       {TextOf("WRD00001005"), rate(to.RateMoney, from.RateMoney)},
       {TextOf("WRD80001145"), rate(to.DropRateNormal + to.DropRateRare, from.DropRateNormal + from.DropRateRare)},
       {TextOf("WRD70040007"), rate(to.RateFriendship, from.RateFriendship)}});
  ShowWay(card, card.Exp);
  ShowValues(card, card.Level, before);
  ShowSkill(card, card.SkillLevel);
}
void GachaResultAutoEffectCell::ShowFacts(const std::vector<std::pair<std::string, std::string>>& facts) {
  for (size_t i = 0; i < facts_.size(); ++i) {
    factNames_[i]->text = i < facts.size() ? facts[i].first : "";
    facts_[i]->text = i < facts.size() ? facts[i].second : "";
  }
}
// The bars begin at the old experience and run on to the new one.
void GachaResultAutoEffectCell::ShowWay(const Api::PlayerCard& card, int expBefore) {
  const int rarity = MasterCardUtility::FetchMasterCard(card.CardId)->CardRarity;
  const int level = std::min(card.Level, MasterCardBaseUtility::FindMaxLevel(rarity) - 1);
  const int from = MasterCardExpUtility::GetExp(rarity, level), to = MasterCardExpUtility::GetExp(rarity, level + 1);
  const auto share = [=](int exp) { return Clamp01(float(exp - from) / float(std::max(to - from, 1))); };
  for (const Ref<GameObject>& way : {way_, largeWay_}) {
    way->anchorMax.x = share(expBefore);
    Animate(way, way->anchorMax.x, share(card.Exp), 0.6f, Ease::OutCubic).After(0.3f);
  }
}
void GachaResultAutoEffectCell::ShowSkill(const Api::PlayerCard& card, int levelBefore) {
  const int id = MasterCardUtility::FetchMasterCard(card.CardId)->SkillId;
  const MasterSkill* const skill = id ? MasterSkillUtility::FetchMasterSkill(id) : nullptr;
  skillName_->text = skill ? skill->SkillName() : "---";
  skillText_->text = skill ? skill->SkillText() : TextOf("WRD80001176");
  skillLevel_->text = !skill                          ? ""
                      : card.SkillLevel > levelBefore ? Format("Lv.{0} → {1}", levelBefore, card.SkillLevel)
                                                      : Format("Lv.{0}", card.SkillLevel);
}
void GachaResultAutoEffectCell::ShowValues(const Api::PlayerCard& card, int levelBefore, int limitBreakBefore) {
  const MasterCard* const master = MasterCardUtility::FetchMasterCard(card.CardId);
  const auto now = MasterCardUtility::CardParameter(master, card.Level, true, card.LimitBreak, AttributeType::NONE);
  const auto then = MasterCardUtility::CardParameter(master, levelBefore, true, limitBreakBefore, AttributeType::NONE);
  for (size_t i = 0; i < values_.size(); ++i) {
    const size_t value = i + size_t(CardParameterType::Vocal);
    values_[i]->text = WithRise(now[value], now[value] - then[value]);
  }
}
void GachaResultAutoEffectCell::Unfold(bool isOpen) {
  constexpr float folded = 88, open = 270;
  small_->SetActive(!isOpen);
  large_->SetActive(isOpen);
  Animate(Object(), Object()->size.y, isOpen ? open : folded, 0.28f, Ease::OutCubic);
}

// ---- the dialogs

void GachaResultAutoEffectPopup::Show() {
  VX::VX_UI_PopupManager::CreateOncePopup<GachaResultAutoEffectPopup>("dialogs/gacha-report")->Open();
}
void GachaResultAutoEffectPopup::OnOpenBefore() {
  SoundUtility::PlaySe(SEConst::Pop);
  LIVE_PopupBase::OnOpenBefore();
  const auto& drawn = GachaDataHolder::Instance()->latestGachaResultData;
  if (!drawn) return;
  const auto rows = GachaDataUtility::CreateResultAutoEffectDataList(*drawn);
  for (size_t i = 0; i < rows.size(); ++i)
    Copy(rows[i].AutoEffectType == Sell ? sold_ : row_, rows_)->SetUpCell(*drawn, rows[i], i == 0);
}

void GachaUsedAutoEffectPopup::Open(GachaLotAutoEffect effect, const std::vector<GachaLotResult>& used) {
  constexpr std::pair<const char*, const char*> words[] = {{"", ""},
                                                           {"Scout.UsedToBreak", "Scout.UsedToBreakText"},
                                                           {"Scout.UsedToPractise", "Scout.UsedToPractiseText"},
                                                           {"WRD70070048", "WRD70070049"}};
  title_->text = TextOf(words[size_t(effect)].first);
  text_->text = TextOf(words[size_t(effect)].second);
  const bool areFew = used.size() <= 3;
  const float scale = areFew ? 0.73f : 0.64f;
  Contents()->size = {areFew ? 704 : 880, used.size() <= 5 ? 440 : 560};
  std::vector<Ref<GachaResultCard>> cards;
  for (GachaLotResult result : used) {
    result.AutoEffect = result.NewFlag = 0;  // only the card itself
    cards.push_back(Copy(card_, cards_));
    cards.back()->Activate(result);
    cards.back()->Object()->localScale = vec3(scale);
  }
  GachaResultCard::Spread(cards, vec2(236, 260) * scale);
  Open();
}
}  // namespace Live
