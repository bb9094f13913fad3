#include "game/screens/gacha/gacha_cost_popup.h"

#include <algorithm>

#include "game/data/assets/item_picture.h"
#include "game/data/master/master_text.h"
#include "game/data/player/item_data.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_info_view.h"
#include "game/screens/gacha/gacha_setting.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(GachaConfirmCostPopup)

static std::string CoinName(GachaType type, GachaLotType lotType) {
  if (type == GachaType::Friend) return TextOf("WRD80002048");
  constexpr const char* names[] = {"WRD80002049", "WRD80002050", "WRD80002051", "WRD80002052"};
  return TextOf(names[size_t(lotType)]);
}

void GachaConfirmCostPopup::Open(const Question& question, std::function<void(bool isOk)> answer) {
  const bool isEnough = question.IsEnough();
  const std::string coin = CoinName(GachaType(question.gacha.GachaType), question.lotType);
  title_->text = !isEnough                 ? Format(TextOf("Scout.Short"), coin)
                 : question.lotCount == 1  ? TextOf("WRD70070001")
                 : question.lotCount == 10 ? TextOf("WRD70070002")
                                           : Format(TextOf("Scout.Times"), question.lotCount);
  ShowLetters(question);

  const ItemDataSimple item = GachaUtility::GetCostItem(question.gacha, question.lotType);
  for (const auto& image : {heldCoin_, costCoin_}) ShowItem(image, item);
  held_->text = Format(TextOf("Scout.Held"), coin);
  have_->value = question.haveCost;
  rest_->text = TextOf(isEnough ? "WRD70070015" : "Scout.Missing");
  after_->value = std::abs(question.haveCost - question.needCost);
  if (!isEnough) after_->color = Look::poppy;
  after_->Object()->Parent()->Child("Arrow")->SetActive(isEnough);  // the missing amount is nothing that comes
  cost_->value = question.needCost;

  chances_->text = TextOf(question.gacha.MbGachaInformationId);
  const GachaSettingData& settings = GachaSettingUtility::GachaSettingData();
  const bool isTidied = settings.autoSellFlag || settings.autoStrengthenFlag;
  const bool isAboutStones = question.lotType == GachaLotType::Normal && item.itemType != ItemType::FriendPoint;
  note_->text = isEnough ? isTidied ? TextOf("WRD80002044") : "" : isAboutStones ? TextOf("WRD70070017") : "";
  std::erase(note_->text, '\n');

  // Without enough the player can only agree to buy stones.
  const bool isForSale = item.itemType == ItemType::PaidMoneyFree || item.itemType == ItemType::PaidMoney;
  ok_->Object()->SetActive(isEnough || isForSale);
  if (!isEnough && !isForSale) cancel_->Object()->localPosition.x = 0;
  if (!isEnough) ok_->Object()->GetBelow<Text>(Search::All)->Say("WRD70080001");
  for (const auto& [button, isOk] : {std::pair(ok_, true), {cancel_, false}})
    button->Clicked.Add(this, [=, this] {
      if (CurrentState() != PopupState::Active) return;
      answer(isOk);
      Close();
    });
  Open();
}

// As many letters as cards; those that the player cannot pay are only outlines. A single one lies in the middle.
void GachaConfirmCostPopup::ShowLetters(const Question& question) {
  const int count = question.lotCount, payable = question.haveCost * count / std::max(question.needCost, 1);
  for (int i = 0; i < int(letters_.size()); ++i) {
    const Ref<GameObject> letter = letters_[size_t(i)];
    letter->SetActive(i < count);
    if (i >= count) continue;
    letter->localPosition.x += float(int(letters_.size()) - count) * 30.65f;
    letter->Child("Full")->SetActive(i < payable);
    letter->Child("Outline")->SetActive(i >= payable);
    const vec3 place = letter->localPosition;
    if (i < payable)
      MoveAlong(letter, {place, place + vec3(0, 14, 0), place}, 0.24f, Ease::OutQuad).After(0.24f + 0.03f * float(i));
  }
}
}  // namespace Live
