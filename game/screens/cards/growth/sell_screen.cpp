// The player sells cards. The price is shown before, and he never gets more money than he has room for.
#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/screens/cards/growth/materials.h"
#include "game/sound/sound_utility.h"
#include "game/ui/digits.h"

namespace Live {
static CardDataHolder& Cards() { return *CardDataHolder::Instance(); }

class SellAlbum : public CardAlbum {
  FIELDS_OF(SellAlbum, CardAlbum)

 private:
  void SetTheContents(AlbumCell& cell, int, const CardPair& card) override {
    cell.Show(card);
    cell.Object()->Get<MaterialMark>()->Show(card);
  }
};
REGISTER(SellAlbum)

class SellScreen : public Component {
  FIELDS_OF(SellScreen, Component, album_, faces_, price_, money_, count_, auto_, clear_, sell_, sellText_)

 public:
  void Start() override {
    Cards().HoldData();
    album_->NormalTapAction.Add(this, [this](const Ref<AlbumCell>& cell) {
      const CardPair* const card = album_->GetDataByCell(cell);
      if (!isWaiting_ && card && Materials::Flip(*card, Most())) Refresh();
    });
    auto_->Clicked.Add(this, [this] {
      Cards().AutoSelectSellCard(Most(), Materials::NumbersOf(album_->DataSortList()));
      Refresh();
      if (Cards().materialCardNoList.empty()) Materials::TellOfNone("Cards.NoneCommon");
    });
    clear_->Clicked.Add(this, [this] {
      Cards().materialCardNoList.clear();
      Refresh();
    });
    sell_->Clicked.Add(this, [this] {
      Materials::Use("WRD70050129", [self = Ref<SellScreen>(this)] {
        if (self) self->Sell();
      });
    });
    Refresh();
  }

 private:
  int Most() const { return int(faces_.size()); }

  void Refresh() {
    const std::vector<int>& chosen = Cards().materialCardNoList;
    album_->ResetDisplayingCellData();
    for (size_t i = 0; i < faces_.size(); ++i) {
      faces_[i]->Object()->Parent()->SetActive(i < chosen.size());
      if (i < chosen.size())
        ImageUtility::LoadAsset(faces_[i], ImageUtility::ImageType::card_sqm,
                                {PlayerDataUtility::FindPlayerCardId(chosen[i])});
    }
    const ItemData money = ItemUtility::GetPlayerItem(ItemType::Money, 0);
    price_->value = std::min(Cards().GetSellMoney(), std::max(money.MaxStackCount() - money.Count, 0));
    money_->Say("WRD70050105", {Format("{0:N0}", money.Count)});
    count_->Say("WRD70050123", {std::to_string(chosen.size()), std::to_string(Most())});
    sellText_->Say("WRD70050124", {std::to_string(chosen.size())});
    auto_->isUsable = !isWaiting_;
    clear_->isUsable = sell_->isUsable = !chosen.empty() && !isWaiting_;
  }

  void Sell() {
    if (std::exchange(isWaiting_, true)) return;
    sell_->isUsable = clear_->isUsable = auto_->isUsable = false;
    Cards().SellCard(this, [this](bool isDone) {
      isWaiting_ = false;
      if (isDone) SoundUtility::PlaySe(SEConst::Decision);
      album_->ShowCards();
      Refresh();
    });
  }

  Ref<SellAlbum> album_;
  std::vector<Ref<VX::VX_ImageCustom>> faces_;  // of the chosen cards; there can be no more than these
  Ref<Ui::Digits> price_;
  Ref<Text> money_, count_;
  Ref<Button> auto_, clear_, sell_;
  Ref<Text> sellText_;
  bool isWaiting_ = false;  // for the server
};
REGISTER(SellScreen)
}  // namespace Live
