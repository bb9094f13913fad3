// Shows the result of a live that nobody had to play, again and again.
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/player_data.h"
#include "game/live/screens/result/result_new.h"
#include "game/live/screens/visit.h"

namespace Gallery {
using namespace engine;
using namespace Live;

class ResultViewer : public Component {
  FIELDS_OF(ResultViewer, Component, song_, score_, rewards_)

 public:
  void Start() override {
    Object()->Add<InGame::Visit>()->Prepare(song_, [this](const InGameLiveParameter& live, bool isReady) {
      if (isReady && live.UnitData.UnitNo) Show(live);
    });
  }

 private:
  void Show(const InGameLiveParameter& live) {
    Session<InGameLiveParameter>() = live;
    Player().PlayerInfo.Level = 1;
    if (result_) result_->Object()->Destroy();
    result_ = Copy(BuiltIn<InGame::ResultNew>("live/result/result"), Object());
    for (Event<>* const end : {&result_->Ended, &result_->Retried}) end->Add(this, [=, this] { Show(live); });
    result_->SetupBeforeParameters(live);

    InGame::InGameData play{.ScoreRankRate = {32500, 24500, 13000, 7900}, .FullComboCount = 100, .Score = score_};
    play.MaxComboCount = 87;
    play.timingResultCounts = {0, 1, 2, 5, 12, 80};
    Api::ResponseLivePlayFinish answer{.LiveScore = {{{live.LivePlayId, score_, play.MaxComboCount}, 1, 1, 0}}};
    answer.RewardData = {.Exp = 12, .FriendPoint = 20, .BeforePlayerLevel = 1, .AfterPlayerLevel = 1, .Money = 400};
    for (int i = 0; i < rewards_; ++i)
      answer.RewardData->RewardItemList.push_back({int(ItemType::Strengthen), 5000001, i + 1});
    answer.MissionClearPopupInfoList = {{{int(MissionCategory::Only), 1}, {int(MissionCategory::Only), 2}}};
    answer.PlayerCharacterFriendshipList.emplace();
    for (const auto& idol : live.characterUnitData) {
      auto& hers = answer.PlayerCharacterFriendshipList->emplace_back(
          Api::PlayerCharacterFriendship{.CharacterId = idol.characterId});
      for (const auto& other : live.characterUnitData)
        if (other.characterId != idol.characterId)
          hers.FriendshipList.push_back({other.characterId, 40 * other.characterId, 1 + other.characterId % 3});
    }
    result_->SetupParameters(play, std::move(answer));
  }

  std::string song_ = "lemon_line_hard";
  int score_ = 28000, rewards_ = 12;
  Ref<InGame::ResultNew> result_;
};
REGISTER(ResultViewer)
}  // namespace Gallery
