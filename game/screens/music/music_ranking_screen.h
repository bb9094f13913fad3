// The best players of the song that was last chosen. More rows follow when the player reaches the end of the list.
#pragma once

#include "game/api/records/data/lives.h"
#include "game/screens/music/song_popups.h"

namespace Live {
class MusicRankingScrollCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(MusicRankingScrollCell, VX_ScrollViewCellBase, cardImage_, playerTitleImage_, userNameText_, userLevelText_,
            scoreText_, rankText_, crowns_, own_)

 public:
  void SetUpData(const Api::PlayerLiveRanking& row);
  const std::optional<Api::PlayerLiveRanking>& InData() const { return inData_; }

 private:
  Ref<VX::VX_ImageCustom> cardImage_, playerTitleImage_;
  Ref<Text> userNameText_, userLevelText_;
  Ref<Ui::Digits> scoreText_;
  Ref<Ui::Digits> rankText_;
  std::vector<Ref<GameObject>> crowns_;  // for the first ranks
  Ref<GameObject> own_;                  // marks the player's row
  std::optional<Api::PlayerLiveRanking> inData_;
};

class MusicRankingScrollView : public VX::VX_ScrollViewBase<MusicRankingScrollCell, Api::PlayerLiveRanking> {
  FIELDS_OF(MusicRankingScrollView, VX_ScrollViewBase)

 public:
  Event<> EndPositionAction;  // the player has reached the last row

 private:
  void SetTheContents(MusicRankingScrollCell& cell, int, const Api::PlayerLiveRanking& row) override {
    cell.SetUpData(row);
  }
  void OnMovableScrollBottom(bool isMovable) override;
};

class MusicRankingScreen : public Component {
  FIELDS_OF(MusicRankingScreen, Component, song_, musicPlayerScoreText_, scrollView_, waiting_, empty_)

 public:
  static constexpr int MaxRankingPage = 10;
  void Refresh(std::function<void()> callback);  // shows the first page
  void Awake() override;

 private:
  void UpdateRankingList(std::function<void()> callback = nullptr);

  Ref<SongHead> song_;
  Ref<Ui::Digits> musicPlayerScoreText_;
  Ref<MusicRankingScrollView> scrollView_;
  Ref<GameObject> waiting_, empty_;  // while rows come, and when there are none
  std::shared_ptr<MusicPlayerData> music_;
  std::vector<Api::PlayerLiveRanking> rows_;
  int page_ = 1;
  TaskHandle loading_;
};
}  // namespace Live
