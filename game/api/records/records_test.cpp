// Every record can be written as JSON and read again. Broken or malicious answers are refused.
#include <random>
#include <set>

#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/value.h"
#include "game/api/records/card.h"
#include "game/api/records/data/reserved.h"
#include "game/api/records/friend.h"
#include "game/api/records/gateway.h"
#include "game/api/records/guest.h"
#include "game/api/records/home.h"
#include "game/api/records/live_play.h"
#include "game/api/records/marathon_event.h"
#include "game/api/records/member.h"
#include "game/api/records/member_note.h"
#include "game/api/records/mission.h"
#include "game/api/records/player.h"
#include "game/api/records/present.h"
#include "game/api/records/shop/exchange.h"
#include "game/api/records/shop/gacha.h"
#include "game/api/records/shop/purchase.h"
#include "game/api/records/shop/shop.h"
#include "game/api/records/shop/test_store.h"
#include "game/api/records/story.h"
#include "game/api/records/tips.h"
#include "game/api/records/title.h"
#include "game/api/records/tutorial.h"
#include "game/api/records/web_view.h"

namespace Live::Api {
namespace {
using engine::FromJson;
using engine::ToJson;

std::string logged;
class Records : public testing::Test {
 protected:
  Records() {
    logged.clear();
    engine::logSink = [](engine::LogLevel, std::string_view text) { (logged += text) += '\n'; };
  }
  ~Records() override { engine::logSink = nullptr; }
};

// Gives every member a different value, and every list two items.
void Fill(void* into, const engine::Type& type, int& last) {
  if (type.kind == engine::Type::Whole) {
    engine::Value(++last).ConvertTo(into, type);
  } else if (type.kind == engine::Type::Text) {
    *static_cast<std::string*>(into) = "星\"\n" + std::to_string(++last);
  } else if (type.kind == engine::Type::Record) {
    for (const engine::Field& field : type.table().fields) Fill(field.In(into), *field.type, last);
  } else {
    const size_t count = type.kind == engine::Type::List ? 2 : 1;
    type.Renew(into, count);
    for (size_t i = 0; i < count; ++i) Fill(type.At(into, i), *type.of, last);
  }
}
template <class Record> std::string Filled() {
  Record record;
  int last = 0;
  Fill(&record, engine::typeOf<Record>, last);
  return ToJson(record);
}

// A record that was read from JSON is written as the same JSON.
template <class Record> bool IsRead(const std::string& json) {
  Record record, again;
  if (!FromJson(json, record)) return false;
  const std::string written = ToJson(record);
  EXPECT_TRUE(FromJson(written, again)) << json;
  EXPECT_EQ(ToJson(again), written);
  return true;
}
template <class... Record> void TryRecords() { EXPECT_TRUE((IsRead<Record>(Filled<Record>()) && ...)) << logged; }
template <class... Request> void TryEndPoints() {
  const std::set<std::string_view> paths{EndPoint<Request>::path...};
  EXPECT_EQ(paths.size(), sizeof...(Request)) << "two endpoints have the same path";
  TryRecords<Request...>();
  TryRecords<typename EndPoint<Request>::Answer...>();
}

TEST_F(Records, GoThroughJson) {
  TryEndPoints<RequestCardCollection, RequestCardEvolve, RequestCardLimitBreak, RequestCardProtect, RequestCardSell,
               RequestCardSetFavoriteUnit, RequestCardStrengthen, RequestCardUpdateUnit, RequestExchangeExchange,
               RequestExchangeStatus, RequestFriendAccept, RequestFriendCancel, RequestFriendCancelFavorite,
               RequestFriendDeny, RequestFriendFavorite, RequestFriendList, RequestFriendRemove, RequestFriendRequest,
               RequestFriendSearch, RequestFriendSummaryList, RequestGachaLotByCoin, RequestGachaDiscountLot,
               RequestGachaLotByPoint, RequestGachaLotByTicket, RequestGatewayNativeSessionCreate,
               RequestUtilityNativeTokenCreate, RequestGuestList, RequestGuestListLivePlay, RequestGuestSummaryList,
               RequestHomeLogin, RequestHomeAccess, RequestHomeInformation, RequestHomeCheck, RequestLivePlayStart,
               RequestLivePlayContinue, RequestLivePlayFinish, RequestLivePlayMusicList, RequestLivePlayRanking,
               RequestLivePlayPlayerScore, RequestMarathonEventHome, RequestMarathonEventRankingSummaryList,
               RequestMarathonHighScoreRanking, RequestMarathonScoreRanking, RequestMemberCharacter,
               RequestMemberCloset, RequestMemberCostume, RequestMemberCostumeTrade, RequestMemberFriendship,
               RequestMemberFun, RequestMemberList, RequestMemberPresent, RequestMemberWear, RequestMemberNoteList,
               RequestMemberNoteRead, RequestMissionCheckNewFlag, RequestMissionReward, RequestMissionUpdateList,
               RequestPlayerNativeToken, RequestPlayerRegister, RequestPlayerMigrateCheck, RequestPlayerNativeSession,
               RequestPlayerGetToken, RequestPlayerPlayData, RequestPlayerUpdateIntro, RequestPlayerUpdateName,
               RequestPresentList, RequestPresentLog, RequestPresentReceive, RequestPresentReceiveAll,
               RequestPurchaseGetCoins, RequestPurchasePacks, RequestPurchaseReceipt, RequestTestStorePrices,
               RequestTestStoreBuy, RequestTestStoreReceipts, RequestShopExpandCardBox, RequestShopStaminaByCoin,
               RequestShopStaminaByItem, RequestStoryItemUnlock, RequestStoryReadMain, RequestStoryReadCharacter,
               RequestStoryReadEvent, RequestTipsList, RequestTipsStatus, RequestTitleList, RequestTitleUpdate,
               RequestTutorialStepStart, RequestTutorialStepOpeningDownload, RequestTutorialStepOpeningStory,
               RequestTutorialStepLiveplaySetting, RequestTutorialLivePlay, RequestTutorialStepLiveplay,
               RequestTutorialStepEvolveStory, RequestTutorialStepEvolve, RequestTutorialValidateName,
               RequestTutorialStepName, RequestTutorialStepEnd, RequestWebViewGachaRateInfo>();
  TryRecords<PlayerHasCoins, PresentCoinInfo, PlayerStrengthenTicket, PlayerTips, PlayerFriend, PlayerFriendList,
             FriendCenterCard, PlayerCharacterCostume, PlayerLiveResultCharacterFriendship, PlayerMissionOnly,
             PlayerMissionDaily, PlayerMissionWeekly, PlayerMissionEvent, PlayerPresentMix, ExchangesCountLimit,
             ExchangesExchangeItem>();
  EXPECT_EQ(logged, "");  // fails if FIELDS lacks a member
}

TEST_F(Records, TellAbsentFromEmpty) {
  EXPECT_EQ(ToJson(RequestHomeLogin()), "{}");
  ResponseLivePlayMusicList answer;
  ASSERT_TRUE(FromJson(R"({"PlayerLivePlayList":[],"New":{"Result":[7]},"PlayerItemList":null})", answer));
  EXPECT_TRUE(answer.PlayerLivePlayList && !answer.PlayerItemList && !answer.PlayerEventStoryList);
  EXPECT_EQ(ToJson(answer), R"({"Result":0,"PlayerLivePlayList":[],"DailyCheckRewardFlag":0,"RewardOverFlowCount":0})");
}

TEST_F(Records, PairLimitBreaksWithTheirCards) {
  const struct {
    const char *answer, *cards;  // each card with its new number of limit breaks
  } cases[] = {
      {R"({"LotResultList":[],"LimitBreakCardNoList":[5,6],
           "CardLimitBreakInfoList":[{"AfterLimitBreak":1},{"AfterLimitBreak":2},{"AfterLimitBreak":3}]})",
       "5:1 6:2 "},
      {R"({"LotResultList":[],"LimitBreakCardNoList":[5,6],"CardLimitBreakInfoList":[{"AfterLimitBreak":1}]})",
       "5:1 6:none "},
      {R"({"LotResultList":[],"LimitBreakCardNoList":[5]})", ""},
      {R"({"LimitBreakCardNoList":[5],"CardLimitBreakInfoList":[{}],"CardSellInfo":{}})", ""},
  };
  for (const auto& [json, cards] : cases) {
    ResponseGachaLotByCoin answer;
    ASSERT_TRUE(FromJson(json, answer));
    const SimpleResponseGachaLot lot(answer);
    std::string found;
    for (const auto& [cardNo, info] : lot.CardLimitBreakDataList)
      found += std::to_string(cardNo) + ":" + (info ? std::to_string(info->AfterLimitBreak) : "none") + " ";
    EXPECT_EQ(found, cards) << json;
    EXPECT_FALSE(lot.CardSellInfo) << "nothing was drawn";
  }
}

TEST_F(Records, RefuseHarmfulAnswers) {
  const auto repeat = [](std::string_view piece, int count) {
    std::string all;
    while (count--) all += piece;
    return all;
  };
  const std::string harmful[] = {
      "",
      R"({"Result":0,"PlayerFriendSearchList":[{"GuestKey":"1")",
      R"({"Result":"0"})",
      R"({"Result":4294967296})",
      R"({"PlayerFriendSearchList":{"GuestKey":"1"}})",
      R"({"PlayerFriendSearchList":[[]]})",
      "{\"PlayerFriendSearchList\":[{\"Name\":\"\xf0\x9f\"}]}",
      R"({"New":)" + repeat("[", 100000),
      R"({"New":)" + repeat("[", 5000) + repeat("]", 5000) + "}",
      R"({"PlayerFriendSearchList":[{})" + repeat(",{}", 1500000) + "]}",  // more guests than fit into memory
      R"({"New":")" + std::string(33 << 20, ' ') + R"("})",
  };
  for (const std::string& json : harmful) EXPECT_FALSE(IsRead<ResponseFriendSearch>(json)) << json.substr(0, 80);
}

// Tries real answers with pieces that are cut out, doubled, overwritten or moved. --gtest_shuffle --gtest_repeat=1000
// tries others each time.
TEST_F(Records, BearBrokenAnswers) {
  std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
  const auto pick = [&](size_t end) { return size_t(random() % end); };
  const std::string answers[] = {Filled<ResponseHomeLogin>(), Filled<ResponseLivePlayFinish>()};
  const std::string_view pieces[] = {"{",  "}",    "[",  "]",    ",",    ":",          "\"",
                                     "\\", "null", "-1", "1e99", "[{}]", "\"Result\":"};
  for (int i = 0; i < 500; ++i) {
    std::string json = answers[i % 2];
    for (size_t changes = 1 + pick(4); changes--;) {
      const size_t at = pick(json.size()), length = pick(40);
      const std::string piece =
          pick(2) ? json.substr(pick(json.size()), length) : std::string(pieces[pick(std::size(pieces))]);
      json.replace(at, pick(2) ? length : 0, piece);
    }
    IsRead<ResponseHomeLogin>(json);
    IsRead<ResponseLivePlayFinish>(json);
  }
}
}  // namespace
}  // namespace Live::Api
