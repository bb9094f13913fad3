// The actions of the result's machine. Those that animate show the final picture when their state is left.
#include "game/data/master/queries/items.h"
#include "game/data/master/queries/songs.h"
#include "game/data/player/player_data_utility.h"
#include "game/live/screens/result/result_new.h"
#include "game/sound/sound_system.h"
#include "game/ui/then.h"

namespace Live::InGame {
using enum TimingResultType;

// The judgements with their shares from 0 to 1, score and combo. A rank is 0 for S, 3 for C and -1 for none.
ACTION(LIVE_Result_GetScoreData, OwnerObject _result, int& _perfect, int& _great, int& _good, int& _bad, int& _miss,
       float& _perfectPer, float& _greatPer, float& _goodPer, float& _badPer, float& _missPer, bool& _fullCombo,
       bool& _comboNewRecord, bool& _scoreNewRecord, int& _score, int& _combo, int& _highScore, int& _scoreRank,
       int& _comboRank) {
  const ResultData& data = _result.Get<ResultNew>()->Data();
  const InGameData& play = data.play;
  int all = 0;
  for (const TimingResultType result : {Perfect, Great, Good, Bad, Miss}) all += play.GetTimingResultCounts(result);
  const auto count = [&](TimingResultType result, int& number, float& share) {
    number = play.GetTimingResultCounts(result);
    share = all ? float(number) / float(all) : 0;
  };
  count(Perfect, _perfect, _perfectPer);
  count(Great, _great, _greatPer);
  count(Good, _good, _goodPer);
  count(Bad, _bad, _badPer);
  count(Miss, _miss, _missPer);
  _fullCombo = play.IsFullCombo();
  _score = play.Score;
  _combo = play.MaxComboCount;
  if (const auto& score = data.answer.LiveScore) {
    _comboNewRecord = !_fullCombo && score->NewRecordCombo == 1;
    _scoreNewRecord = score->NewRecordScore == 1;
    _highScore = score->PlayerLivePlayData.MaxScore;
  }
  if (!MasterDataDatabase::ExistTable<MasterLivePlayTarget>()) return;
  _scoreRank = int(MasterLivePlayTargetUtility::GetScoreRank(data.live.LivePlayId, _score));
  _comboRank = int(MasterLivePlayTargetUtility::GetComboRank(data.live.LivePlayId, _combo));
}

// The song that was played.
ACTION(LIVE_Result_GetMusicData, OwnerObject _result, int& _musicId, int& _musicDifficultyNum, int& _musicDifficulty,
       int& _musicAttribute, std::string& _musicTitle) {
  const InGameLiveParameter& live = _result.Get<ResultNew>()->Data().live;
  const MasterMusic* const music = MasterMusicUtility::FetchMasterMusic(live.MusicId);
  if (!music) return;
  _musicId = live.MusicId;
  _musicDifficultyNum = live.MusicDifficulty;
  _musicDifficulty = int(live.Difficulty);
  _musicAttribute = music->Attribute;
  _musicTitle = music->Name();
}

// The unit that has played, in the order of its places.
ACTION(LIVE_Result_GetUnitData, OwnerObject _result, int& _unitNo, Out<std::vector<int>> _mainCardNoList,
       Out<std::vector<int>> _characterIdList, Out<std::vector<int>> _costumeIdList) {
  const InGameLiveParameter& live = _result.Get<ResultNew>()->Data().live;
  std::vector<int> idols, costumes;
  for (const auto& member : live.characterUnitData) {
    idols.push_back(member.characterId);
    costumes.push_back(member.costumeId);
  }
  _unitNo = live.UnitData.UnitNo;
  _mainCardNoList = live.UnitData.MainCardNoList;
  _characterIdList = idols;
  _costumeIdList = costumes;
}

// Reads the player's values from before the live.
ACTION(LIVE_Result_GetBeforePlayerData, OwnerObject _result, int& _rank, int& _exp, int& _money, int& _friendPoint,
       int& _memoryCount) {
  const ResultData& data = _result.Get<ResultNew>()->Data();
  const auto& cards = data.answer.PlayerCardList;
  _rank = data.playerBefore.Level;
  _exp = data.playerBefore.Exp;
  _money = data.playerBefore.Money;
  _friendPoint = data.playerBefore.FriendPoint;
  _memoryCount = PlayerDataUtility::GetPlayerCardCount() - (cards ? int(cards->size()) : 0);
}

// How the player stood in the event before the live.
ACTION(LIVE_Result_GetBeforeEventPrepareData, OwnerObject _result, int& _eventId, int& _point, int& _pointRank,
       int& _eventItemCount) {
  const EventPrepareData& event = _result.Get<ResultNew>()->Data().eventBefore;
  _eventId = event.EventId;
  _point = event.Point;
  _pointRank = event.PointRank;
  _eventItemCount = event.EventItemCount;
}

// The friendship rewards that the live has reached.
ACTION(LIVE_Result_GetFriendshipRewardInfoList, OwnerObject _result, bool& _isExistReward,
       Out<std::vector<int>> _friendshipRewardIdList) {
  const Api::ResponseLivePlayFinish& answer = _result.Get<ResultNew>()->Data().answer;
  if (!answer.RewardInfoList) return;
  const std::vector<int> rewards = ResultFriendship::RewardsOf(answer);
  _isExistReward = !rewards.empty();
  _friendshipRewardIdList = rewards;
}

// ---- popups

// Tells which targets the live has reached. Ends when the player has read it, or at once if there are none.
STAYING_ACTION(LIVE_Result_OpenPlayTargetPopup, OwnerObject _result, EventName _endEvent) {
  _result.Get<ResultNew>()->CheckAchievePlayTarget(While(this, [=, this] { Send(_endEvent), Finish(); }));
}
// Does the same with friendship rewards.
STAYING_ACTION(LIVE_Result_OpenFriendshipTargetPopup, OwnerObject _result, EventName _endEvent) {
  _result.Get<ResultNew>()->CheckAchieveFriendshipTarget(While(this, [=, this] { Send(_endEvent), Finish(); }));
}
// Does the same with a new rank of the player.
STAYING_ACTION(LIVE_Result_OpenRankUpPopup, OwnerObject _result, int _prevRank, std::optional<int> _nextRank,
               EventName _endEvent) {
  const int now = Player().PlayerInfo.Level;
  _result.Get<ResultNew>()->OpenConfirmPopup(_prevRank, _nextRank.value_or(now),
                                             While(this, [=, this] { Send(_endEvent), Finish(); }));
}

// ---- numbers that run

namespace {
class ResultAnimation : public Action {
 public:
  After OnEnter() override {
    running_ = StartTask(RunToEnd());
    return Stays;
  }

 protected:
  virtual Task Run() = 0;
  virtual EventName endEvent() const = 0;
  TaskHandle running_;

 private:
  Task RunToEnd() {
    co_await Run();
    Send(endEvent());
    Finish();
  }
};

// Counts a number up in so many frames, or fewer if there is less to count. The object has a text or digits.
class LIVE_Result_CountUpAnimation : public ResultAnimation {
  FIELDS_OF(LIVE_Result_CountUpAnimation, ResultAnimation, _text, _text2, _format, _format2, _frameCount, _beforeValue,
            _value, _endEvent)

 public:
  OwnerObject _text;
  In<Ref<GameObject>> _text2;
  In<std::string> _format, _format2;
  In<int> _frameCount, _beforeValue, _value;
  EventName _endEvent;
  void OnExit() override {
    running_.Stop();
    Show(*_value);
  }

 private:
  EventName endEvent() const override { return _endEvent; }
  Task Run() override {
    const int64_t from = *_beforeValue, way = *_value - from, steps = std::min<int64_t>(*_frameCount, way);
    Show(int(from));
    for (int64_t i = 0; i < steps; ++i) {
      Show(int(from + i * way / steps));
      if (i % 2 == 0) SoundSystem::Manager()->PlayCommonSe(9, 47);
      co_await NextFrame();
    }
  }
  static void Write(const Ref<GameObject>& on, const std::string& format, int value) {
    if (!on) return;
    if (const auto digits = on->Get<Ui::Digits>()) digits->value = value;
    else if (const auto text = on->Get<Text>()) text->text = Format(format.empty() ? "{0}" : format, value);
  }
  void Show(int value) {
    Write(*_text, *_format, value);
    Write(*_text2, *_format2, value);
  }
};
REGISTER(LIVE_Result_CountUpAnimation)

// Fills the ring of experience, once for each new rank.
class LIVE_Result_RankUpAnimation : public ResultAnimation {
  FIELDS_OF(LIVE_Result_RankUpAnimation, ResultAnimation, _result, _rank, _needExp, _gauge, _endEvent)

 public:
  OwnerObject _result;
  In<Ref<GameObject>> _rank, _needExp, _gauge;
  EventName _endEvent;
  void OnExit() override {
    running_.Stop();
    Show(Now().Level, Now().Exp);
  }

 private:
  EventName endEvent() const override { return _endEvent; }
  static const Api::PlayerInfo& Now() { return Player().PlayerInfo; }
  Task Run() override {
    const Api::PlayerInfo before = _result.Get<ResultNew>()->Data().playerBefore;
    Show(before.Level, before.Exp);
    for (int level = before.Level; level <= Now().Level; ++level) {
      const MasterPlayerLevel* const row = MasterPlayerLevelUtility::FetchMasterPlayerLevel(level);
      if (!row) co_return;
      const int64_t from = level == before.Level ? before.Exp : row->TotalExp;
      const int64_t to = level == Now().Level ? Now().Exp : row->TotalExp + row->RequireExp;
      const int64_t frames = row->RequireExp > 0 ? (to - from) * 30 / row->RequireExp : 0;
      for (int64_t i = 0; i < frames; ++i) {
        Show(level, int(from + i * (to - from) / frames));
        co_await NextFrame();
      }
    }
  }
  void Show(int level, int exp) {
    const MasterPlayerLevel* const row = MasterPlayerLevelUtility::FetchMasterPlayerLevel(level);
    if (!row) return;
    const bool isHighest = MasterPlayerLevelUtility::IsHighest(level);
    (*_rank)->Get<Ui::Digits>()->value = level;
    const Ref<Text> needed = (*_needExp)->Get<Text>();
    if (isHighest) needed->Say("WRD70020022");
    else needed->Say("WRD70020010", {Format("{0:N0}", row->TotalExp + row->RequireExp - exp)});
    const float share = row->RequireExp > 0 ? Clamp01(float(exp - row->TotalExp) / float(row->RequireExp)) : 1;
    (*_gauge)->Get<Stroke>()->end = isHighest ? 1 : share;
  }
};
REGISTER(LIVE_Result_RankUpAnimation)

// Shows the items page by page. Until then the player cannot turn the pages.
class LIVE_Result_ItemSlide : public ResultAnimation {
  FIELDS_OF(LIVE_Result_ItemSlide, ResultAnimation, _slideView, _endEvent)

 public:
  OwnerObject _slideView;
  EventName _endEvent;
  void OnExit() override {
    running_.Stop();
    const auto view = _slideView.Get<ResultSlideView>();
    view->hidesItems = false;
    view->ReRender();
    view->isTouchable = true;
  }

 private:
  EventName endEvent() const override { return _endEvent; }
  Task Run() override {
    const auto view = _slideView.Get<ResultSlideView>();
    view->isTouchable = false;
    const size_t pages = view->UseDataList().size();
    for (size_t i = 0; i < pages; ++i) {
      co_await view->GetSlideContentsByIndex(view->CurrentIndex())->StartAnimator();
      if (i + 1 == pages) break;
      co_await Seconds(0.8f);
      view->SlideAfter();
    }
  }
};
REGISTER(LIVE_Result_ItemSlide)

// Counts the friendships of the unit's leader up to their new levels.
class LIVE_Result_FriendshipAnimation : public ResultAnimation {
  FIELDS_OF(LIVE_Result_FriendshipAnimation, ResultAnimation, _friendship, _endEvent)

 public:
  OwnerObject _friendship;
  EventName _endEvent;
  void OnExit() override {
    running_.Stop();
    _friendship.Get<ResultFriendship>()->SetUIFriendship(0);
  }

 private:
  EventName endEvent() const override { return _endEvent; }
  Task Run() override { co_await _friendship.Get<ResultFriendship>()->CountUp(0); }
};
REGISTER(LIVE_Result_FriendshipAnimation)
}  // namespace
}  // namespace Live::InGame
