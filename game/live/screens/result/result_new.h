// The result of a live, page by page: the score, the player's earnings, the points for an event, and the
// friendships. The machine on its object counts the numbers up and opens the popups.
//
//   result->SetupBeforeParameters(live);   // before the server counts the live
//   result->SetupParameters(play, answer);
#pragma once

#include "engine/button.h"
#include "engine/machine.h"
#include "game/live/screens/result/result_event.h"
#include "game/live/screens/result/result_friendship.h"
#include "game/live/screens/result/result_rewards.h"
#include "game/live/screens/result/result_score.h"
#include "game/live/screens/result/result_stage.h"

namespace Live::InGame {
class ResultNew : public Component {
  FIELDS_OF(ResultNew, Component, stage_, okButton_, againButton_, listButton_, score_, rewards_, event_, friendship_,
            scorePage_, itemPage_, eventPage_, friendshipPage_)

 public:
  enum class UIState { None, Score, Item, EventMarathon, Friendship };

  void SetupBeforeParameters(const InGameLiveParameter& live);
  void SetupParameters(const InGameData& play, Api::ResponseLivePlayFinish answer);
  // For lives that the server does not count. The tutorial shows its score as a new record.
  void SetupParameters(const InGameData& play);

  const ResultData& Data() const { return data_; }
  UIState State() const { return state_; }
  Event<> Ended;    // once
  Event<> Retried;  // the player wants to play again; the page stays, and he can ask for it once more

  // These call back when their popup has closed, or at once if there is nothing to tell.
  void CheckAchievePlayTarget(std::function<void()> finish);
  void CheckAchieveFriendshipTarget(std::function<void()> finish);
  void OpenConfirmPopup(int beforeLevel, int afterLevel, std::function<void()> end);

  void Awake() override;

 private:
  void Open();
  void Show(UIState state);
  void OnClickOkButton();
  Task LeadOn();
  void ShowHints();
  void End();

  Ref<ResultStage> stage_;
  Ref<Button> okButton_, againButton_;
  Ref<Button> listButton_;  // leads to all rewards of the event
  Ref<ResultScore> score_;
  Ref<ResultRewards> rewards_;
  Ref<ResultEvent> event_;
  Ref<ResultFriendship> friendship_;
  std::vector<Ref<GameObject>> scorePage_, itemPage_, eventPage_, friendshipPage_;

  ResultData data_;
  UIState state_ = UIState::None;
  double since_ = 0;  // when the page was opened, or its numbers were skipped
  bool isEnd_ = false;
  TaskHandle leadingOn_;      // the player wants to play again, or to see the list
  bool leadsToList_ = false;  // he has asked for the list
};
NAMES(ResultNew::UIState, None, Score, Item, EventMarathon, Friendship)
}  // namespace Live::InGame
