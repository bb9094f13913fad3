#include "game/screens/cards/card_detail.h"

#include <algorithm>

#include "engine/program.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/card.h"
#include "game/app/flow/game_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/skills.h"
#include "game/data/master/tables/voices.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/cards/collection_screen.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/screens/idols.h"
#include "game/sound/sound_system.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(CardDetail)

// The voice stops with the page.
static void LetSpeak(const Ref<Component>& page, const MasterCard& card) {
  const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
  page->StartTask(sounds->CheckCardVoiceDownload({card.CardId}, [=, voice = card.VoiceId] {
    sounds->PlayCardVoice(voice, LiveSoundManager::CardVoiceType::Home4, {.owner = page});  // the line on the page
  }));
}

void CardDetail::Show(const CardPair& card) {
  card_ = card;
  ShowKind();
  ShowGrowth();
  ShowWays();
  SetUpSide();
  LetSpeak(this, *card_.masterCard);
}
void CardDetail::OnCloseBefore() {
  SoundSystem::Manager()->StopAllVoice();
  Base::OnCloseBefore();
}

void CardDetail::ShowKind() {
  const MasterCard& card = *card_.masterCard;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {card.CardId});
  rarity_->sprite = RarityBadge(card.CardRarity);
  attribute_->sprite = AttributeSign(card.Attribute);
  title_->text = card.CardName();
  name_->text = Idols::NameOf(card.CharacterId);
  if (const auto voices = MasterDataDatabase::FetchOne<&MasterVoiceSet::VoiceSetId>(card.VoiceId))
    line_->text = Quoted(voices->TextHomeVoice4());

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
  const Api::PlayerCard& card = card_.playerCard;
  const MasterCard& master = *card_.masterCard;
  const int rarityNumber = master.CardRarity, most = MasterCardBaseUtility::FindMaxLevel(rarityNumber);
  const bool isGrown = card.Level >= most;
  const auto present = PlayerDataUtility::GetCardParam(card, true, AttributeType::NONE);
  level_->value = card.Level;
  mostLevel_->text = Format("/ {0}", most);
  missing_->Object()->SetActive(!isGrown);
  if (!isGrown)
    missing_->text = Format(TextOf("WRD70050039"),
                            Format("{0:N0}", MasterCardExpUtility::GetExp(rarityNumber, card.Level + 1) - card.Exp));
  for (size_t i = 0; i < breaks_.size(); ++i) breaks_[i]->SetActive(int(i) < card.LimitBreak);
  total_->text = Format("{0:N0}", present[size_t(CardParameterType::All)]);
  life_->text = Format("{0:N0}", present[size_t(CardParameterType::Life)]);
  skillLevel_->text = Format("Lv.{0}/{1}", card.SkillLevel, MasterCardBaseUtility::GetMaxSkillLevel(master.SkillId));

  for (Tween& tween : growth_) tween.Stop();
  growth_ = {Animate(this, way_->anchorMax.x, float(card.Level) / float(most), 0.6f, Ease::OutCubic)};
  const auto best = MasterCardUtility::CardParameter(
      &master, most, true, MasterCardBaseUtility::FindMaxLimitBreak(rarityNumber), AttributeType::NONE);
  const float highest = float(*std::max_element(best.begin() + 1, best.begin() + 6));
  for (size_t i = 0; i < bars_.size(); ++i) {
    const int value = present[i + size_t(CardParameterType::Vocal)];
    values_[i]->text = Format("{0:N0}", value);
    growth_.push_back(Animate(this, bars_[i]->anchorMax.y, float(value) / highest, 0.6f, Ease::OutCubic));
  }
}

// Among his own cards the player goes on to the screens on which they grow.
void CardDetail::ShowWays() {
  const Ref<GameManager> game = GameManager::Instance();
  const bool isAtHome = game->sceneMenuType == SceneMenuType::Card;
  const auto lead = [&](const Ref<Button>& button, const char* scene, bool canGrow) {
    button->isUsable = isAtHome && canGrow && game->IsThere(scene);
    button->Clicked.Add(this, [this, scene] {
      CardDataHolder::Instance()->SetCurrentSelectCard(card_.playerCard.CardNo);
      Session<OpenCard>().number = card_.playerCard.CardNo;
      GameManager::Instance()->ChangeScene(scene);
    });
  };
  const Api::PlayerCard& card = card_.playerCard;
  const int rarity = card_.masterCard->CardRarity;
  lead(evolve_, "CardEvolveScene", true);
  evolve_->Object()->SetActive(card_.masterCard->AfterEvolveId);
  lead(breakLimit_, "CardLimitBreakScene", card.LimitBreak < MasterCardBaseUtility::FindMaxLimitBreak(rarity));
  lead(practice_, "CardReinforceScene",
       card.Level < MasterCardBaseUtility::FindMaxLevel(rarity) ||
           card.SkillLevel < MasterCardBaseUtility::GetMaxSkillLevel(card_.masterCard->SkillId));
}

void CardDetail::SetUpSide() {
  voice_->Clicked.Add(this, [this] { LetSpeak(this, *card_.masterCard); });
  large_->Clicked.Add(this, [this] {
    const Ref<CardPicture> picture = VX::VX_UI_PopupManager::CreateOncePopup<CardPicture>("screens/cards/picture");
    picture->Show(*card_.masterCard);
    picture->Open();
  });
  lock_->Clicked.Add(this, [this] {
    lock_->isUsable = false;
    std::vector<int> locks, unlocks;
    (card_.playerCard.ProtectFlag ? unlocks : locks) = {card_.playerCard.CardNo};
    StartTask(ApiCallManager::Instance()->CardProtect(
        locks, unlocks, [this](const auto&) { ShowLock(); }, [this](const std::string&) { ShowLock(); }));
  });
  ShowLock();
}
void CardDetail::ShowLock() {
  if (const Api::PlayerCard* const card = PlayerDataUtility::FindPlayerCard(card_.playerCard.CardNo))
    card_.playerCard = *card;
  lock_->isUsable = true;
  locked_->SetActive(card_.playerCard.ProtectFlag);
}

Task CardDetail::OnOpenPopupComplete() {
  Program::MarkTouches("card");
  return Dialog::OnOpenPopupComplete();
}
}  // namespace Live
