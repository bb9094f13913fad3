// The place where a story happens. The new picture lies over the old one. A card can lie over both, behind the figures,
// or before them in a great moment.
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/characters.h"
#include "game/sound/sound_system.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"

namespace Live {
class AdventureBackgroundManager : public Component {
  FIELDS_OF(AdventureBackgroundManager, Component, old_, new_, card_, moment_, plate_, name_, person_, rarity_, goOn_,
            screen_)

 public:
  void Awake() override {
    BGCommand::OnExecute.Add(this, [this](int id, BGCommandFade fade, float seconds) {
      AdventureManager::Hold(AdventureManager::Phase::Fade);
      const std::string name = Format("background_{0:00}", id);
      VX::VX_ResourceManager::Instance()->LoadAsset<VX::VX_SpriteContainer>(
          VX::VX_ResObject("background/" + name, name), this,
          [=, this](const Ref<VX::VX_SpriteContainer>& picture) {
            StartTask(Change(picture ? picture->GetSprite("") : nullptr, fade.type, seconds));
          },
          0, true);
    });
    CardBGCommand::OnExecute.Add(this, [this](int cardId, bool isMoment, bool isOpen) {
      StartTask(isMoment ? ShowMoment(cardId) : ChangeCard(isOpen ? cardId : 0));
    });
    for (const Ref<Button>& button : {goOn_, screen_}) button->Clicked.Add(this, [this] { isMomentOver_ = true; });
  }

 private:
  Task Change(Ref<Sprite> picture, BGCommandFade::Type fade, float seconds) {
    if (picture) {  // else the old one stays
      old_->sprite = new_->sprite;
      new_->sprite = picture;
      old_->color.a = old_->sprite ? 1 : 0;
      new_->color.a = 0;
      if (fade == BGCommandFade::None) seconds = 0;
      if (fade == BGCommandFade::Dim) seconds /= 2;
      if (fade == BGCommandFade::Dim) co_await Animate(old_, old_->color.a, 0, std::max(seconds, 0.0f), Ease::Linear);
      co_await Animate(new_, new_->color.a, 1, std::max(seconds, 0.0f), Ease::Linear);
    }
    AdventureManager::GoOn();
  }

  static Task ShowCard(Ref<VX::VX_ImageCustom> picture, int cardId) {
    Answer<bool> loaded;
    ImageUtility::LoadAsset(picture, ImageUtility::ImageType::card_h, {cardId}, loaded);
    picture->color.a = co_await loaded ? 1 : 0;
  }
  // Without a card the present one goes.
  Task ChangeCard(int cardId) {
    AdventureManager::Hold(AdventureManager::Phase::Card);
    co_await AdventureFadeView::Instance()->Flash(true);
    card_->color.a = moment_->color.a = 0;
    if (cardId) co_await ShowCard(card_, cardId);
    co_await AdventureFadeView::Instance()->Flash(false);
    AdventureManager::GoOn();
  }
  // A great moment has the screen for itself, until the player wants to go on.
  Task ShowMoment(int cardId) {
    AdventureManager::Hold(AdventureManager::Phase::Card);
    if (const auto window = MessageView::Instance()) window->CloseMessageView();
    co_await AdventureFadeView::Instance()->Flash(true);
    co_await ShowCard(moment_, cardId);
    SoundSystem::Manager()->PlaySe("gacha_rare");
    if (const MasterCard* const card = MasterCardUtility::FetchMasterCard(cardId)) {
      name_->text = card->CardName();
      const auto* const idol = MasterCharacterUtility::FetchMasterCharacter(card->CharacterId);
      person_->text = idol ? idol->Name() : "";
      rarity_->sprite =
          BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetRarityBadgeSpriteName(RarityType(card->CardRarity)));
    }
    plate_->SetActive(true);
    goOn_->Object()->Parent()->SetActive(true);
    co_await AdventureFadeView::Instance()->Flash(false);
    isMomentOver_ = false;
    const double since = Now.time;
    constexpr double longest = 5;  // when the story goes on by itself
    co_await Until(
        [=, this] { return isMomentOver_ || (AdventureManager::Instance()->isAuto && Now.time > since + longest); });
    plate_->SetActive(false);
    goOn_->Object()->Parent()->SetActive(false);
    AdventureManager::GoOn();
  }

  Ref<Image> old_, new_;
  Ref<VX::VX_ImageCustom> card_, moment_;
  Ref<GameObject> plate_;  // shows the name of the card
  Ref<Text> name_, person_;
  Ref<Image> rarity_;
  Ref<Button> goOn_, screen_;
  bool isMomentOver_ = false;
};
REGISTER(AdventureBackgroundManager)
}  // namespace Live
