// The dialogs of the exchange shop: before the player pays for an item or a card, and after that.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/screens/shop/exchange_screen.h"
#include "game/ui/widgets/button.h"

namespace Live {
class ExchangePopupBase : public Dialog {
  FIELDS_OF(ExchangePopupBase, Dialog, coin_, held_, rest_, stock_, period_)

 public:
  using Dialog::Open;
  void Open(Ref<ExchangeScreen> shop, const ExchangeData& offer);

 protected:
  virtual void ShowOffer() = 0;
  virtual void Choose(int times);  // no more than is possible

  ExchangeData offer_;

 private:
  Ref<VX::VX_ImageCustom> coin_;
  Ref<Text> held_, rest_;     // before and after paying
  Ref<Text> stock_, period_;  // how often it can still be exchanged, and when that begins anew
};

class ExchangeItemPopup : public ExchangePopupBase {
  FIELDS_OF(ExchangeItemPopup, ExchangePopupBase, reward_, giveName_, getName_, give_, get_, number_, minus_, plus_,
            most_)

 private:
  void ShowOffer() override;
  void Choose(int times) override;
  void Change(int by);

  Ref<VX::VX_ImageCustom> reward_;
  Ref<Text> giveName_, getName_, give_, get_, number_;
  Ref<VX::VX_Button> minus_, plus_;
  Ref<Button> most_;
};

class ExchangeCardPopup : public ExchangePopupBase {
  FIELDS_OF(ExchangeCardPopup, ExchangePopupBase, picture_, frame_, rarity_, attribute_, name_, member_, cards_, cost_)

 private:
  void ShowOffer() override;

  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> frame_, rarity_, attribute_;
  Ref<Text> name_, member_, cards_, cost_;
};

class ExchangeReceivedPopup : public Dialog {
  FIELDS_OF(ExchangeReceivedPopup, Dialog, item_, number_, words_)

 public:
  using Dialog::Open;
  void Open(const ItemDataSimple& reward);

 private:
  Ref<VX::VX_ImageCustom> item_;
  Ref<Text> number_, words_;
};
}  // namespace Live
