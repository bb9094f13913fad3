// The offers of the exchange shop, and the player's choice. The reward of an exchange is sent to the present
// box, so that nothing is lost when the program ends before the answer comes.
#pragma once

#include "engine/machine.h"
#include "game/data/session/screen_data.h"
#include "game/screens/shop/exchange_offers.h"

namespace Live {
class ExchangeDataholder : public Component {
  FIELDS_OF(ExchangeDataholder, Component, defaultExchangeMode, scrollViewFsm, popupCardExchangeFsm,
            popupItemExchangeFsm, popupCardReceivedFsm, popupItemReceivedFsm)

 public:
  ExchangeMode defaultExchangeMode = ExchangeMode::Card;  // the tab that opens when nothing leads to another one
  std::vector<ExchangeMode> modes() const {
    using enum ExchangeMode;
    return {defaultExchangeMode, Card, Ticket, Item};
  }
  ExchangeMode exchangeMode() const { return Chosen<ExchangeTab>(modes()); }  // the tab
  Ref<Machine> scrollViewFsm;                                                 // of a list that a machine fills
  Event<> ListFilled;                                                         // that machine says so
  // Machines that open the dialogs, where no screen does. "OpenPop" tells them to, and "DataIndex" is the offer.
  Ref<Machine> popupCardExchangeFsm, popupItemExchangeFsm, popupCardReceivedFsm, popupItemReceivedFsm;

  // Asks how often the offers were used, unless that is known. A refusal leaves the counts as they are.
  Task RefreshDataList();
  void ClearApiCache() { isKnown_ = false; }
  void FilterData();  // fills the list for the chosen tab
  std::vector<ExchangeData>& DataList() { return dataList_; }

  std::optional<ExchangeData> selectedData;
  Event<> Selected, Received;                      // the dialogs that the screen opens, before and after paying
  void OpenExchangePop(int index);                 // an index without an offer changes nothing
  void OpenReceivedPop();                          // nothing was received if the server has refused
  int Plan(const ExchangeData& offer, int times);  // to exchange it so often, if he can; returns how often
  Task Exchange();                                 // the selected offer, as often as planned
  bool IsPaid() const { return isPaid_; }          // the server has agreed to the last one

 private:
  std::vector<ExchangeData> dataList_;
  std::vector<Api::ExchangeCountLimit> used_;
  bool isKnown_ = false, isPaid_ = false;
};
}  // namespace Live
