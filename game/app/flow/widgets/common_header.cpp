#include "game/app/flow/widgets/common_header.h"

#include <algorithm>

#include "engine/button.h"
#include "engine/world.h"
#include "game/app/flow/game_manager.h"
#include "game/data/master/queries/items.h"
#include "game/data/session/player_data.h"
#include "game/ui/core_logic.h"
#include "game/ui/effects/rise.h"

namespace Live {
REGISTER(CommonHeader)

void CommonHeader::Awake() {
  Base::Awake();
  Object()->Get<Button>()->Clicked.Add(this, [] { GameManager::Instance()->ChangeScene("PlayerScene"); });
}
void CommonHeader::Refresh() {
  const Api::PlayerInfo& player = Player().PlayerInfo;
  exp_ = player.Exp;
  shownName_ = player.Name;
  name_->text = player.Name;
  if (const MasterTitle* const title = MasterDataDatabase::FetchOne<&MasterTitle::TitleId>(player.TitleId))
    title_->text = title->TitleName();

  const auto* const level = MasterDataDatabase::FetchOne<&MasterPlayerLevel::PlayerLevel>(player.Level);
  const bool isHighest = MasterPlayerLevelUtility::IsHighest(player.Level);
  const int needed = level ? level->RequireExp : 0, reached = level ? player.Exp - level->TotalExp : 0;
  level_->value = player.Level;
  ring_->end = isHighest || needed < 1 ? 1 : Clamp01(float(reached) / float(needed));
  missing_->Object()->SetActive(!isHighest);
  highest_->Object()->SetActive(isHighest);
  missing_->values = {Format("{0:N0}", std::max(needed - reached, 0))};
  missing_->Say();
  VX::CoreLogic::BroadcastEventToTarget(Object()->Get<Machine>(), "Reflesh");
}
void CommonHeader::SetActiveHomeMenu(bool isEnable) {
  for (const Ref<GameObject>& root : Object()->GetScene()->Roots())
    for (const Ref<Ui::Rise>& part : root->GetAllBelow<Ui::Rise>()) isEnable ? part->Enter() : part->Leave();
}
void CommonHeader::Update() {
  const Api::PlayerInfo& player = Player().PlayerInfo;
  if (player.Exp != exp_ || player.Name != shownName_) Refresh();
}
}  // namespace Live
