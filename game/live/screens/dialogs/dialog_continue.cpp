#include "game/live/screens/dialogs/dialog_continue.h"

#include "game/api/live_session.h"
#include "game/data/master/queries/common.h"
#include "game/data/session/player_data.h"

namespace Live::InGame {
REGISTER(DialogGameOver)
REGISTER(DialogContinue)

static int Cost() { return MasterCommonUtility::GetNumber(MasterCommonKeyType::live_continue_cost); }
static int Coins() { return Player().PlayerCoinInfo.TotalCoin; }

static void Write(Text& text, std::vector<std::string> values) {
  text.values = std::move(values);
  text.Say();
}

void DialogGameOver::Fill(const InGameCore& core) {
  Write(*text_, {Format("{0}", Cost())});
  Write(*coins_, {Format("{0:N0}", Coins())});
  life_->value = int(core.musicGame.data.MaxHp);
  if (DialogContinue::IsPayable()) return;
  okButton->Object()->GetBelow<Text>()->Say("WRD70080001");  // it leads to the shop
  okButton->isUsable = LiveSession::IsRunning();             // where a visitor cannot buy
}

void DialogContinue::Fill(const InGameCore&) {
  Write(*text_, {Format("{0}", Cost())});
  coins_->value = Coins();
  left_->value = Coins() - Cost();
  cost_->text = Format("−{0}", Cost());
}
bool DialogContinue::IsPayable() { return Coins() >= Cost(); }
Task DialogContinue::Pay(std::function<void(bool isPaid)> callback) {
  if (LiveSession::IsRunning())
    co_return co_await LiveSession::Continue(InGameCore::Instance()->musicGame.data.ContinueCount, callback);
  Player().PlayerCoinInfo.TotalCoin -= Cost();  // a visitor's
  callback(true);
}
}  // namespace Live::InGame
