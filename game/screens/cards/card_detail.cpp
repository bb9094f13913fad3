#include "game/screens/cards/card_detail.h"

#include <algorithm>

#include "engine/program.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/skills.h"
#include "game/data/master/tables/voices.h"
#include "game/data/texts/message_manager.h"
#include "game/framework/utility/string_utility.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/visitor.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(CardDetail)

void CardDetail::OnAwake() {
  Base::OnAwake();
  const auto grow = [this](const Ref<Button>& button, auto change) {
    button->Clicked.Add(this, [this, change] {
      change();
      card_->Measure();
      Changed();
      ShowGrowth();
    });
  };
  grow(practice_, [this] { card_->level = std::min(card_->level + 5, card_->MaxLevel()); });
  grow(breakLimit_, [this] { ++card_->limitBreak; });
  grow(evolve_, [this] {
    card_->master = MasterCardUtility::FetchMasterCard(card_->master->AfterEvolveId);
    picture_->MyLoadingEffectEnable = false;  // it turns into the new one
    ShowKind();
  });
}

void CardDetail::Show(std::shared_ptr<OwnedCard> card) {
  card_ = std::move(card);
  ShowKind();
  ShowGrowth();
  LetSpeak(this, *card_->master, LiveSoundManager::CardVoiceType::Home4);  // the line on the page
}
void CardDetail::OnCloseBefore() {
  SoundSystem::Manager()->StopAllVoice();
  Base::OnCloseBefore();
}

void CardDetail::ShowKind() {
  const MasterCard& card = *card_->master;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {card.CardId});
  rarity_->sprite =
      BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetRarityBadgeSpriteName(RarityType(card.CardRarity)));
  attribute_->sprite = AttributeSign(card.Attribute);
  title_->text = card.CardName();
  if (const auto character = MasterCharacterUtility::FetchMasterCharacter(card.CharacterId))
    name_->text = character->Name();
  if (const auto voices = MasterDataDatabase::FetchOne<&MasterVoiceSet::VoiceSetId>(card.VoiceId))
    line_->text = "「" + HXBase::Utility::StringUtility::Replace(voices->TextHomeVoice4(), "\n", "") + "」";

  if (const auto own = MasterSkillUtility::FetchMasterSkill(card.SkillId)) {
    skill_->sprite = InGame::SkillIcons::SignOf({.category = SkillCategory(own->SkillCategory)});
    skillName_->text = own->SkillName();
    skillText_->text = own->SkillText();
  }
  const auto leads = MasterLeaderSkillUtility::FetchMasterLeaderSkillReadable(card.LeaderSkillId);
  if (!leads.Master) return;
  const AttributeType whom = leads.GetAttribute();
  leader_->sprite = AttributeSign(whom <= AttributeType::Pretty ? int(whom) : card.Attribute);
  leaderName_->text = leads.Master->LeaderSkillName();
  leaderText_->text = leads.Master->LeaderSkillText();
}

void CardDetail::ShowGrowth() {
  const OwnedCard& card = *card_;
  const int most = card.MaxLevel(), rarityNumber = card.master->CardRarity;
  const bool isGrown = card.level == most;
  level_->value = card.level;
  mostLevel_->text = Format("/ {0}", most);
  missing_->Object()->SetActive(!isGrown);
  if (!isGrown)
    missing_->text = Format(MessageManager::Instance()->GetRawMessage("WRD70050039"),
                            Format("{0:N0}", MasterCardExpUtility::GetExp(rarityNumber, card.level + 1) -
                                                 MasterCardExpUtility::GetExp(rarityNumber, card.level)));
  for (size_t i = 0; i < breaks_.size(); ++i) breaks_[i]->SetActive(int(i) < card.limitBreak);
  total_->text = Format("{0:N0}", card.values[size_t(CardParameterType::All)]);
  life_->text = Format("{0:N0}", card.values[size_t(CardParameterType::Life)]);
  skillLevel_->text =
      Format("Lv.{0}/{1}", card.skillLevel, MasterCardBaseUtility::GetMaxSkillLevel(card.master->SkillId));

  for (Tween& tween : growth_) tween.Stop();
  growth_ = {Animate(this, way_->anchorMax.x, float(card.level) / float(most), 0.6f, Ease::OutCubic)};
  const auto best = card.ValuesAt(most, card.MaxLimitBreak());
  const float highest = float(*std::max_element(best.begin() + 1, best.begin() + 6));
  for (size_t i = 0; i < bars_.size(); ++i) {
    const int value = card.values[i + size_t(CardParameterType::Vocal)];
    values_[i]->text = Format("{0:N0}", value);
    growth_.push_back(Animate(this, bars_[i]->anchorMax.y, float(value) / highest, 0.6f, Ease::OutCubic));
  }
  practice_->isUsable = !isGrown;
  breakLimit_->isUsable = card.limitBreak < card.MaxLimitBreak();
  evolve_->isUsable = card.master->AfterEvolveId;
}

Task CardDetail::OnOpenPopupComplete() {
  Program::MarkTouches("card");
  return Dialog::OnOpenPopupComplete();
}
}  // namespace Live
