#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/skills.h"
#include "game/data/player/player_data_utility.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/screens/cards/growth/practice_screen.h"

namespace Live {
REGISTER(PracticeResult)

void PracticeResult::Show() {
  const Ref<CardDataHolder> holder = CardDataHolder::Instance();
  if (!holder->CurrentSelectCard() || !holder->LastSelectCard()) return;
  const CardPair before = *holder->LastSelectCard(), now = *holder->CurrentSelectCard();
  const MasterCard& master = *now.masterCard;
  card_->Show(now);
  figure_->sprite = BuiltIn<Sprite>(Format("pictures/small/sd_l_{0:00000000}_01", master.CharacterId));
  arch_->SetActive(holder->LastStrengthenGreatSuccess());
  title_->Say(holder->LastStrengthenGreatSuccess() ? MessageId("WRD70050015") : MessageId("WRD70050127"));
  before_->value = before.playerCard.Level;
  most_->text = Format("/ {0}", MasterCardBaseUtility::FindMaxLevel(master.CardRarity));
  const int levels = now.playerCard.Level - before.playerCard.Level;
  gain_->Object()->Parent()->SetActive(levels > 0);
  gain_->Say("WRD70050110", {std::to_string(levels)});
  growth_ = {Animate(
      this, float(before.playerCard.Level), float(now.playerCard.Level), 0.8f,
      [this](float level) { now_->value = Round(level); }, Ease::OutCubic)};
  ShowValues(before, now);

  const MasterSkill* const skill = MasterSkillUtility::FetchMasterSkill(master.SkillId);
  skill_->Object()->Parent()->SetActive(skill);
  if (skill) {
    const bool isBetter = now.playerCard.SkillLevel > before.playerCard.SkillLevel;
    skill_->sprite = InGame::SkillIcons::SignOf({.category = SkillCategory(skill->SkillCategory)});
    skillName_->text = skill->SkillName();
    skillBefore_->text = isBetter ? Format("Lv.{0}", before.playerCard.SkillLevel) : "";
    skillWay_->SetActive(isBetter);
    skillNow_->text = Format("Lv.{0}", now.playerCard.SkillLevel);
  }
  ShowRewards();
}

void PracticeResult::ShowValues(const CardPair& before, const CardPair& now) {
  const MasterCard& master = *now.masterCard;
  const auto old = PlayerDataUtility::GetCardParam(before.playerCard, true, AttributeType::NONE);
  const auto present = PlayerDataUtility::GetCardParam(now.playerCard, true, AttributeType::NONE);
  const auto best = MasterCardUtility::CardParameter(&master, MasterCardBaseUtility::FindMaxLevel(master.CardRarity),
                                                     true, MasterCardBaseUtility::FindMaxLimitBreak(master.CardRarity),
                                                     AttributeType::NONE);
  const float highest = float(std::max(*std::max_element(best.begin() + 1, best.begin() + 6), 1));
  for (size_t i = 0; i < bars_.size(); ++i) {
    const size_t kind = i + size_t(CardParameterType::Vocal);
    values_[i]->text = Format("{0:N0}", present[kind]);
    gains_[i]->text = Format("+{0:N0}", present[kind] - old[kind]);
    gains_[i]->Object()->Parent()->SetActive(present[kind] > old[kind]);
    bars_[i]->anchorMax.y = float(old[kind]) / highest;
    growth_.push_back(Animate(this, bars_[i]->anchorMax.y, float(present[kind]) / highest, 0.8f, Ease::OutCubic));
  }
}

void PracticeResult::ShowRewards() {
  const std::vector<ItemDataSimple>& rewards = CardDataHolder::Instance()->RewardItemList();
  rewards_->SetActive(!rewards.empty());
  for (size_t i = 0; i < rewardPictures_.size(); ++i) {
    const bool isThere = i < rewards.size();
    rewardPictures_[i]->Object()->SetActive(isThere);
    rewardCounts_[i]->text = isThere ? Format("×{0}", rewards[i].itemCount) : "";
    if (isThere)
      ImageUtility::LoadAsset(rewardPictures_[i], ImageUtility::ImageType::item_m,
                              {int(rewards[i].itemType), rewards[i].itemId});
  }
}
}  // namespace Live
