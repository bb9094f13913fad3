#include "game/screens/gacha/gacha_report.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/skills.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/gacha/gacha_result.h"
#include "game/screens/gacha/gacha_setting.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(GachaResultAutoEffectCell)
REGISTER(GachaResultAutoEffectPopup)
REGISTER(GachaUsedAutoEffectPopup)

using Api::GachaLotResult, Api::SimpleResponseGachaLot;
using enum GachaLotAutoEffect;
static std::string Raw(const char* message) { return MessageManager::Instance()->GetRawMessage(message); }
static std::string WithRise(int after, int rise) {
  return rise > 0 ? Format("{0:N0}<color=#0b7f64>+{1}</color>", after, rise) : Format("{0:N0}", after);
}

// ---- what has happened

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
  const int grown = data.CardNo ? PlayerDataUtility::FindPlayerCardId(data.CardNo) : 0;
  const MasterCard* const before = grown ? MasterCardUtility::FetchBeforeEvolveMasterCard(grown) : nullptr;
  std::vector<GachaLotResult> used;
  std::ranges::copy_if(drawn.LotResultList, std::back_inserter(used), [&](const GachaLotResult& result) {
    return result.Type == int(ItemType::Card) && result.AutoEffect == int(data.AutoEffectType) &&
           (data.AutoEffectType != LimitBreak || result.Id == grown || (before && result.Id == before->CardId));
  });
  return used;
}

// ---- a row

void GachaResultAutoEffectCell::SetUpCell(const SimpleResponseGachaLot& drawn, const GachaResultAutoEffectData& data,
                                          bool isOpen) {
  constexpr const char* kinds[] = {"", "WRD70050004", "WRD70050002", "WRD70050012"};
  const std::vector<GachaLotResult> used = GachaDataUtility::CreateUsedAutoEffectData(drawn, data);
  constexpr size_t lines[] = {0, 0, 3, 2};
  bar_->color = Look::lines[lines[size_t(data.AutoEffectType)]];
  kind_->text = Raw(kinds[size_t(data.AutoEffectType)]);
  usedText_->Say("WRD70070050", {std::to_string(used.size())});
  used_->Clicked.Add(this, [=, effect = data.AutoEffectType] {
    VX::VX_UI_PopupManager::CreateOncePopup<GachaUsedAutoEffectPopup>("dialogs/gacha-used")->Open(effect, used);
  });
  if (data.AutoEffectType == Sell) ShowSold(*drawn.CardSellInfo);
  else ShowGrown(drawn, data);
  Object()->SetActive(true);
  if (isOpen && fold_->isUsable) fold_->SetOn(true);
}
void GachaResultAutoEffectCell::ShowSold(const Api::CardSellInfo& info) {
  ImageUtility::LoadAsset(image_, ImageUtility::ImageType::item_m, {int(ItemType::Money), 1});
  name_->text = Format("+{0:N0}", info.AfterMoney - info.BeforeMoney);
  before_->text = Format("{0:N0}", info.BeforeMoney);
  after_->text = Format("{0:N0}", info.AfterMoney);
  gain_->text = "";
  fold_->isUsable = false;
  // There is nothing else in this row, so the sums are large.
  name_->size = 32;
  name_->Object()->size.y = 48;
  name_->Object()->localPosition.y -= 16;
  const Ref<GameObject> change = arrow_->Parent();
  change->localPosition += vec3(263, 16, 0);
  change->localScale = vec3(1.25f);
}
void GachaResultAutoEffectCell::ShowGrown(const SimpleResponseGachaLot& drawn, const GachaResultAutoEffectData& data) {
  const Api::PlayerCard& card = *PlayerDataUtility::FindPlayerCard(data.CardNo);
  const MasterCard& master = *MasterCardUtility::FetchMasterCard(card.CardId);
  ImageUtility::LoadAsset(image_, ImageUtility::ImageType::card_sqm, {card.CardId});
  name_->text = master.CardName();
  rates_->text = "";
  const MasterSkill* const skill = master.SkillId ? MasterSkillUtility::FetchMasterSkill(master.SkillId) : nullptr;
  skillName_->text = skill ? skill->SkillName() : "---";
  skillText_->text = skill ? skill->SkillText() : Raw("WRD80001176");
  skillLevel_->text = skill ? Format("Lv.{0}", card.SkillLevel) : "";
  if (data.AutoEffectType == Practice) {
    const Api::CardStrengthenInfo& info = *drawn.CardStrengthenInfo;
    before_->text = Format("Lv.{0}", info.BeforeLevel);
    after_->text = Format("Lv.{0}", info.AfterLevel);
    gain_->text = Format("+{0:N0} EXP", info.AfterExp - info.BeforeExp);
    if (skill && info.AfterSkillLevel > info.BeforeSkillLevel)
      skillLevel_->text = Format("Lv.{0} → {1}", info.BeforeSkillLevel, info.AfterSkillLevel);
    ShowValues(card, info.BeforeLevel, card.LimitBreak);
  } else {
    const auto found =
        std::ranges::find(drawn.CardLimitBreakDataList, data.CardNo, &SimpleResponseGachaLot::LimitBreakData::CardNo);
    const auto [before, after] = std::pair(found->Info->BeforeLimitBreak, found->Info->AfterLimitBreak);
    before_->text = std::to_string(before);
    after_->text = Format("{0} /{1}", after, MasterCardBaseUtility::FindMaxLimitBreak(master.CardRarity));
    gain_->text = "";
    using namespace MasterLimitBreakTableUtility;
    const MasterLimitBreakTable from = FetchMasterLimitBreakTable(master.CardRarity, before),
                                to = FetchMasterLimitBreakTable(master.CardRarity, after);
    const auto rate = [](const char* name, int now, int then) {
      return Format("{0} ", Raw(name)) +
             Format(Raw("WRD80002055"), ConvertMasterRateToText(now), ConvertMasterRateToText(now - then));
    };
    rates_->text = rate("WRD00001005", to.RateMoney, from.RateMoney) + "　" +
                   rate("WRD80001145", to.DropRateNormal + to.DropRateRare, from.DropRateNormal + from.DropRateRare) +
                   "　" + rate("WRD70040007", to.RateFriendship, from.RateFriendship);
    ShowValues(card, card.Level, before);
  }
  fold_->Changed.Add(this, &GachaResultAutoEffectCell::Unfold);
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
  constexpr float folded = 88, open = 264;
  more_->SetActive(isOpen);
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
  for (size_t i = 0; i < rows.size(); ++i) Copy(row_, rows_)->SetUpCell(*drawn, rows[i], i == 0);
}

void GachaUsedAutoEffectPopup::Open(GachaLotAutoEffect effect, const std::vector<GachaLotResult>& used) {
  constexpr std::pair<const char*, const char*> words[] = {{"", ""},
                                                           {"Scout.UsedToBreak", "Scout.UsedToBreakText"},
                                                           {"Scout.UsedToPractise", "Scout.UsedToPractiseText"},
                                                           {"WRD70070048", "WRD70070049"}};
  title_->text = Raw(words[size_t(effect)].first);
  text_->text = Raw(words[size_t(effect)].second);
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
