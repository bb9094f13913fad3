#include "game/screens/music/prepare/unit_select_screen.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/skills.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/screens/cards/memory_data_holder.h"
#include "game/screens/music/music_utility.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(UnitCard)
REGISTER(UnitCardList)
REGISTER(UnitCardPopup)
REGISTER(UnitSelectScreen)

using PlayerDataUtility::CardParameters;
using enum CardParameterType;

static MemoryDataHolder& Holder() { return *MemoryDataHolder::Instance(); }
static BasicInGamePrepareData& Prepared() { return DataManager::Instance()->InGamePrepareData; }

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

// ---- another card

void UnitCardPopup::Open(AttributeType music, std::function<void(int cardNo)> choose) {
  std::vector<CardPair> cards = UnitUtility::CreateCardPairListByPlayerCardList(PlayerDataUtility::GetPlayerCardList());
  std::ranges::stable_sort(cards, std::greater(), [=](const CardPair& card) {
    return PlayerDataUtility::GetCardParam(card.playerCard, true, music)[size_t(All)];
  });
  Open(std::move(cards), std::move(choose));
}
void UnitCardPopup::Open(std::vector<CardPair> cards, std::function<void(int cardNo)> choose) {
  cards_->NormalTapAction.Add(this, [this, choose = std::move(choose)](const Ref<AlbumCell>& cell) {
    if (CurrentState() != PopupState::Active) return;
    SoundUtility::PlaySe(SEConst::Decision);
    choose(cards_->GetDataByCell(cell)->playerCard.CardNo);
    Close();
  });
  for (size_t i = 0; i < persons_.size(); ++i) {
    std::vector<CardPair> own = cards;
    std::erase_if(own, [i](const CardPair& card) { return i && card.masterCard->CharacterId != int(i); });
    persons_[i]->isUsable = !own.empty();
    persons_[i]->Changed.Add(this, [this, own = std::move(own)](bool isOn) {
      if (isOn) cards_->Activate(own);
    });
  }
  cards_->Activate(std::move(cards));
  Open();
}

// ---- the unit

void UnitSelectScreen::Awake() {
  InstantBehaviour::Awake();
  back_->Clicked.Add(this, [this] { Turn(-1); });
  next_->Clicked.Add(this, [this] { Turn(1); });
  for (size_t i = 0; i < cards_.size(); ++i) cards_[i]->Tapped.Add(this, [this, i] { ChooseCard(places[i]); });
  recommend_->Clicked.Add(this, &UnitSelectScreen::Recommend);
  if (const auto song = MusicUtility::PreparedMusic()) song_->Show(*song);
}
void UnitSelectScreen::Refresh() {
  const std::vector<int>& numbers = Holder().MainCurrentUnitCardNoList();
  const std::string name = PlayerDataUtility::GetUnitName(Holder().currentUnitNo);
  unitName_->text = name.empty() ? Format(TextOf("Music.Unit"), Holder().currentUnitNo) : name;
  for (size_t i = 0; i < cards_.size(); ++i) {
    const int number = places[i] < numbers.size() ? numbers[places[i]] : 0;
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
  go_->isUsable =
      PlayerDataUtility::GetEnableLiveStart(Holder().currentUnitNo) && !Holder().IsChangeCurrentUnitCardNoList();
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

CardParameters StrengthOf(const std::vector<int>& main, AttributeType music, bool hasGuest) {
  CardParameters sum = PlayerDataUtility::GetCardParamList(main, true, music);
  const auto add = [&](const CardParameters& more) {
    for (size_t i = 0; i < sum.size(); ++i) sum[i] += more[i];
  };
  Api::PlayerUnit unit;
  unit.MainCardNoList = main;
  add(PlayerDataUtility::GetCardParamList(
      UnitUtility::SortSubCardNoList(unit, hasGuest ? Prepared().MusicAttribute : music), false, music));
  if (const auto& guest = Prepared().GuestData; hasGuest && guest && guest->CenterCardId)
    add(MasterCardUtility::CardParameter(MasterCardUtility::FetchMasterCard(guest->CenterCardId),
                                         guest->CenterCardLevel, true, guest->CenterCardLimitBreak, music));
  return sum;
}
void UnitSelectScreen::ShowStrength() {
  const std::vector<int>& cards = Holder().MainCurrentUnitCardNoList();
  const CardParameters strength = StrengthOf(cards, Prepared().MusicAttribute);
  const int gain = strength[size_t(All)] - StrengthOf(cards, AttributeType::NONE)[size_t(All)];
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
  const std::vector<int> units = PlayerDataUtility::GetUnitNoList();
  if (units.empty()) return;
  const auto now = std::ranges::find(units, Holder().currentUnitNo) - units.begin();
  Holder().currentUnitNo = units[size_t(now + by + std::ssize(units)) % units.size()];
  Holder().HoldData();
  Refresh();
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
  const auto best = UnitUtility::SortUnitNo(Holder().currentUnitNo, Prepared().MusicAttribute, All,
                                            MainCardSortPriority::IgnoreSameCharacter);
  for (size_t i = 0; i < best.unit.MainCardNoList.size(); ++i)
    Holder().SetMainCurrentUnitCardNo(int(i), best.unit.MainCardNoList[i]);
  Save();
}
// An incomplete unit is kept here until it is complete. If the server refuses, the unit is as it was.
void UnitSelectScreen::Save() {
  Refresh();
  if (!Holder().IsEnableChangeUnitByCurrentUnitCardNoList()) return;
  Holder().ChangeUnitByCurrentUnitCardNoList(this, [this](bool isDone) {
    if (!isDone) Holder().InitCurrentUnitCardNoList();
    Refresh();
  });
}
void UnitSelectScreen::PrepareUnit() { Prepared().SetUnitData(Holder().currentUnitNo); }

ACTION(ShowUnit) {
  Holder().HoldData();
  if (const auto screen = UnitSelectScreen::Instance()) screen->Refresh();
}
// The player can come here before he has chosen a guest.
ACTION(PrepareUnit, EventName _noGuest) {
  if (const auto screen = UnitSelectScreen::Instance()) screen->PrepareUnit();
  if (!Prepared().GuestData) Send(_noGuest);
}
}  // namespace Live
