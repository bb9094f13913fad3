// Rows of the accounts that are lost, and that nobody can restore.
#include "game/api/records/friend.h"
#include "game/api/records/guest.h"
#include "testing/game_client.h"

namespace server {
namespace {
struct GameLosses : testing::Test {
  TestGame game;
  TestClient client{game}, other{game};
  void Lose(const std::string& table, int player) {
    Database file(game.folder.path + "accounts");
    const bool isAccount = table == "device" || table == "token" || table == "unique_id";
    file.Run(Format("delete from {0} where {1} = ?", table, isAccount ? "player" : "owner"), {std::to_string(player)});
  }
  // The next day, as the game does it.
  std::optional<ResponseHomeLogin> LogIn(TestClient& one) {
    one.Resume();
    if (Error(one.result) == Error::TokenExpired) {
      one.Call(RequestPlayerGetToken{one.uniqueId});
      one.Resume();
    }
    if (one.result) one.Register();
    return one.Call(RequestHomeLogin{});
  }
};

TEST_F(GameLosses, CostTheOwnerLittleAndNobodyElseAnything) {
  for (TestClient* one : {&client, &other}) {
    one->Call(RequestHomeLogin{});
    TestClient* friendOf = one == &client ? &other : &client;
    game.Change(one->id, [&](Player& player) {
      player.Change<Friend>(friendOf->id).Status = int(FriendStatusType::IsFriend);
      player.info.Name = "漣";
      player.info.Money = 7;
      player.Give({ItemType::Card, 10301, 1});
    });
  }
  const int id = other.id;
  const std::vector<std::string> cases[] = {{"PlayerState"},
                                            {"PlayerInfo"},
                                            {"PlayerState", "PlayerInfo"},
                                            {"PlayerUnit", "PlayerCharacter", "PlayerCharacterFriendship"},
                                            {"PlayerCard"},
                                            {"device"},
                                            {"token", "unique_id"},
                                            {"Friend"}};
  for (const auto& tables : cases) {
    SCOPED_TRACE(tables[0]);
    game.now += 24 * 3600;
    for (const std::string& table : tables) Lose(table, id);
    ASSERT_TRUE(LogIn(client)) << client.result;
    EXPECT_TRUE(client.Call(RequestFriendList{})) << client.result;
    EXPECT_TRUE(client.Call(RequestGuestSummaryList{kEasy})) << client.result;
    EXPECT_NE(TestClient(game).id, id) << "a new player is somebody else";

    const auto login = LogIn(other);
    ASSERT_TRUE(login) << other.result;
    EXPECT_EQ(other.id, id);
    EXPECT_EQ(login->PlayerCharacterList->size(), 5u);
    EXPECT_FALSE(std::ranges::count(login->PlayerUnitList->front().MainCardNoList, 0));
    const bool hasProfile = !std::ranges::count(tables, "PlayerInfo");
    EXPECT_EQ(login->PlayerInfo->Money, hasProfile ? 7 : 0);
    EXPECT_EQ(std::ranges::count(*login->PlayerCardList, 10301, &PlayerCard::CardId), tables[0] != "PlayerCard");
    const RequestFriendSearch search{std::to_string(id)};
    EXPECT_EQ(client.Call(search)->PlayerFriendSearchList->size(), 1u);
    game.Change(id, [](Player& player) {
      player.info.Money = 7;
      if (!player.Count(ItemType::Card, 10301)) player.Give({ItemType::Card, 10301, 1});
    });
  }
}

TEST_F(GameLosses, LeaveTheirPlaceAmongFriends) {
  client.Call(RequestHomeLogin{});
  game.Change(client.id, [](Player& player) {
    for (int id = 100'001; id <= 100'020; ++id) player.Change<Friend>(id).Status = int(FriendStatusType::IsFriend);
  });
  const auto ask = [&] { return ExecResult(client.Call(RequestFriendRequest{"100021"})->ExecResult); };
  EXPECT_EQ(ask(), ExecResult::Error_OverFriendCount);
  Lose("PlayerInfo", 100'001);
  EXPECT_EQ(ask(), ExecResult::Success);
}
}  // namespace
}  // namespace server
