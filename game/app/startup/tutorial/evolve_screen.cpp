// The first evolution of a new player's leader. It costs nothing.
#include "game/api/api_call_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/widgets/evolve_board.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
class EvolveScreen : public Component {
  FIELDS_OF(EvolveScreen, Component, board_)

 public:
  void Start() override {
    board_->next->Clicked.Add(this, WakeUpTransitionManager::GoOn);
    board_->evolve->Clicked.Add(this, [this] {
      StartTask(
          ApiCallManager::Instance()->TutorialLiveStepEvolve([this](const auto&) { StartTask(board_->ShowResult()); }));
    });
    const std::vector<int> cards = PlayerDataUtility::GetAllMainCardNo();
    const Api::PlayerCard* const leader = cards.empty() ? nullptr : PlayerDataUtility::FindPlayerCard(cards.front());
    if (leader) board_->Show(*leader, true);
  }

 private:
  Ref<EvolveBoard> board_;
};
REGISTER(EvolveScreen)
}  // namespace Live
