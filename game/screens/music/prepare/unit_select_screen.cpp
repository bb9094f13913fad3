#include "game/screens/music/prepare/unit_select_screen.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/skills.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/screens/cards/card_picker.h"
#include "game/screens/cards/memory_data_holder.h"
#include "game/screens/music/chosen_live.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(UnitCard)
REGISTER(UnitSelectScreen)

using PlayerDataUtility::CardParameters;
using enum CardParameterType;

static MemoryDataHolder& Holder() { return *MemoryDataHolder::Instance(); }
static BasicInGamePrepareData& Prepared() { return Session<BasicInGamePrepareData>(); }

// ---- a card

void UnitCard::Awake() {
  const Ref<Button> button = Object()->Get<Button>();
  if (button) button->Clicked.Add(this, [this] { Tapped(); });
}
void UnitCard::Show(const MasterCard* card, int level) {
  const bool isNew = std::exchange(shown_, card) != card;
  card_->SetActive(card);
  skillName_->Object()->Parent()->SetActive(card);
  if (empty_) empty_->SetActive(!card);
  if (!card) return;
  level_->text = Format("<size=14><color=#4C6B75>Lv.</color></size>{0}", level);
  if (!isNew) return;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_u, {card->CardId});
  attribute_->sprite = AttributeSign(card->Attribute);
  plus_->SetActive(MasterCardUtility::AlreadyEvolve(card->CardRarity));
  const int grade = (card->CardRarity + 1) / 2;  // 1 to 4
  for (size_t i = 0; i < sheets_.size(); ++i) sheets_[i]->SetActive(int(i) <= grade);
  const MasterSkill* const skill = card->SkillId ? MasterSkillUtility::FetchMasterSkill(card->SkillId) : nullptr;
  skill_->Object()->SetActive(skill);
  if (skill) skill_->sprite = InGame::SkillIcons::SignOf({.category = SkillCategory(skill->SkillCategory)});
  skillName_->text = skill ? skill->SkillName() : TextOf("WRD80001176");
  // It swings in on the band.
  Object()->SetLocalAngles({0, 0, -5});
  engine::Turn(Object(), {0, 0, 0}, 0.42f, Ease::OutBack);
}

// ---- the unit

void UnitSelectScreen::Awake() {
  InstantBehaviour::Awake();
  back_->Clicked.Add(this, [this] { Turn(-1); });
  next_->Clicked.Add(this, [this] { Turn(1); });
  for (size_t i = 0; i < cards_.size(); ++i)
    cards_[i]->Tapped.Add(this, [this, i] { ChooseCard(UnitUtility::places[i]); });
  recommend_->Clicked.Add(this, &UnitSelectScreen::Recommend);
  PrepareChosenLive();
  if (const auto& song = Prepared().SelectedMusicData) song_->Show(*song);
}
void UnitSelectScreen::Refresh() {
  const std::vector<int>& numbers = Holder().MainCurrentUnitCardNoList();
  unitName_->text = Holder().Name();
  for (size_t i = 0; i < cards_.size(); ++i) {
    const int number = UnitUtility::places[i] < numbers.size() ? numbers[UnitUtility::places[i]] : 0;
    const Api::PlayerCard* const card = number ? PlayerDataUtility::FindPlayerCard(number) : nullptr;
    cards_[i]->Show(card ? MasterCardUtility::FetchMasterCard(card->CardId) : nullptr, card ? card->Level : 0);
  }
  const auto& guest = Prepared().GuestData;
  const MasterCard* const card =
      guest && guest->CenterCardId ? MasterCardUtility::FetchMasterCard(guest->CenterCardId) : nullptr;
  guest_->Object()->SetActive(card);
  if (card) guest_->Show(card, guest->CenterCardLevel);
  Show(guestLeader_, card);
  const int leader = numbers.empty() || !numbers.front() ? 0 : PlayerDataUtility::FindPlayerCardId(numbers.front());
  Show(leader_, leader ? MasterCardUtility::FetchMasterCard(leader) : nullptr);
  noCentre_->SetActive(!leader);
  go_->isUsable =
      PlayerDataUtility::GetEnableLiveStart(Holder().currentUnitNo()) && !Holder().IsChangeCurrentUnitCardNoList();
  ShowStrength();
}
void UnitSelectScreen::Show(const Leader& leader, const MasterCard* card) {
  const MasterLeaderSkill* const skill =
      card && card->LeaderSkillId ? MasterLeaderSkillUtility::FetchMasterLeaderSkill(card->LeaderSkillId) : nullptr;
  leader.row->SetActive(skill);
  if (!skill) return;
  ImageUtility::LoadAsset(leader.picture, ImageUtility::ImageType::card_sqm, {card->CardId});
  leader.name->text = skill->LeaderSkillName();
  leader.text->text = skill->LeaderSkillText();
}

void UnitSelectScreen::ShowStrength() {
  const std::vector<int>& cards = Holder().MainCurrentUnitCardNoList();
  const std::vector<int> supporting = UnitUtility::SortSubCardNoList(cards, Prepared().MusicAttribute);
  const bool isAnybodyThere = std::ranges::any_of(cards, std::identity());  // for the others and the guest to support
  const auto strengthIn = [&](AttributeType music) {
    return isAnybodyThere ? UnitUtility::Strength(cards, supporting, Prepared().GuestData, music) : CardParameters();
  };
  const CardParameters strength = strengthIn(Prepared().MusicAttribute);
  const int gain = strength[size_t(All)] - strengthIn(AttributeType::NONE)[size_t(All)];
  match_->Object()->Parent()->SetActive(gain > 0);
  match_->text = Format(TextOf("WRD70030024"), Format("{0:N0}", gain));
  matchSign_->sprite = AttributeSign(int(Prepared().MusicAttribute));
  life_->text = Format("{0:N0}", strength[size_t(Life)]);
  for (Tween& tween : growth_) tween.Stop();
  growth_ = {Animate(this, float(total_->value), float(strength[size_t(All)]), 0.6f,
                     [this](float value) { total_->value = Round(value); })};
  const int most = std::max(1, *std::max_element(strength.begin() + size_t(Vocal), strength.begin() + size_t(Life)));
  for (size_t i = 0; i < bars_.size(); ++i) {
    const int value = strength[size_t(Vocal) + i];
    values_[i]->text = Format("{0:N0}", value);
    growth_.push_back(
        Animate(bars_[i], bars_[i]->anchorMax.x, 0.96f * float(value) / float(most), 0.6f, Ease::OutCubic));
  }
}

// ---- changes

void UnitSelectScreen::Turn(int by) {
  Holder().Turn(by);
  Save();
}
void UnitSelectScreen::ChooseCard(size_t place) {
  SoundUtility::PlaySe(SEConst::Pop);
  const Ref<UnitSelectScreen> self = this;
  VX::VX_UI_PopupManager::CreateOncePopup<UnitCardPopup>("dialogs/unit-card")
      ->Open(Prepared().MusicAttribute, [=](int cardNo) {
        if (!self) return;
        Holder().SetMainCurrentUnitCardNo(int(place), cardNo);
        self->Save();
      });
}
void UnitSelectScreen::Recommend() {
  Holder().Take(UnitUtility::SortUnitNo(Holder().currentUnitNo(), Prepared().MusicAttribute, All,
                                        MainCardSortPriority::IgnoreSameCharacter)
                    .unit.MainCardNoList);
  Save();
}
// An incomplete unit is kept here until it is complete. If the server refuses, the unit is as it was.
void UnitSelectScreen::Save() {
  Refresh();
  if (!Holder().IsEnableChangeUnitByCurrentUnitCardNoList()) return;
  Holder().ChangeUnitByCurrentUnitCardNoList(this, [this, unit = Holder().currentUnitNo()](bool isDone) {
    if (!isDone) Holder().GiveUp(unit);
    Refresh();
  });
}

ACTION(ShowUnit) {
  if (const auto screen = UnitSelectScreen::Instance()) screen->Save();
}
// The player can come here before he has chosen a guest.
ACTION(CheckGuest, EventName _noGuest) {
  if (!Prepared().GuestData) Send(_noGuest);
}
}  // namespace Live
