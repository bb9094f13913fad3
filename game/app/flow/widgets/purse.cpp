#include "game/app/flow/widgets/purse.h"

#include "engine/button.h"
#include "game/app/flow/game_manager.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"

namespace Live {
REGISTER(Purse)

static int Held(PurseKind kind) {
  const Ref<DataManager> session = DataManager::Instance();
  const PlayerData& player = Player();
  switch (kind) {
    case PurseKind::Stamina: return session->PlayerStamina();
    case PurseKind::Coin: return player.PlayerCoinInfo.TotalCoin;
    case PurseKind::Money: return player.PlayerInfo.Money;
    case PurseKind::FriendPoint: return player.PlayerInfo.FriendPoint;
    case PurseKind::ExchangePoint: return player.PlayerInfo.ExchangePoint;
  }
  return 0;
}

void Purse::Awake() {
  counter_ = Object()->GetBelow<Ui::Counter>(Search::All);
  const bool leadsOn = !scene.empty() && GameManager::Instance()->IsThere(scene);
  if (more_) more_->SetActive(leadsOn);
  if (leadsOn) Object()->Get<Button>()->Clicked.Add(this, [this] { GameManager::Instance()->ChangeScene(scene); });
}
void Purse::Update() {
  const int held = Held(shows);
  if (shows == PurseKind::Stamina) {
    const int most = Player().PlayerInfo.MaxStamina;
    if (std::exchange(most_, most) != most) {
      counter_->format = Format("{{0}}/{0}", most);
      isKnown_ = false;
    }
  }
  if (isKnown_ && held == counter_->Value()) return;
  counter_->SetValue(held, std::exchange(isKnown_, true) ? 0.6f : 0);
}
}  // namespace Live
