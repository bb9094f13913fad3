// The friends' screen, which only has documents.
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "game/data/session/screen_data.h"
#include "game/screens/friends/friend_data_holder.h"
#include "game/ui/lists/fsm_views.h"
#include "testing/game_client.h"
#include "testing/played_game.h"

namespace Live {
namespace {
void Press(const std::string& name) {
  const Ref<GameObject> object = World::Find(name);
  ASSERT_TRUE(object) << name;
  object->GetBelow<Button>()->Clicked();
}

struct FriendsScreen : PlayedGame {};

TEST_F(FriendsScreen, FindsSomebodyAndTakesTheRequestBack) {
  ASSERT_TRUE(LogIn());
  GameManager::Instance()->ChangeScene("FriendsScene");
  ASSERT_TRUE(Comes("FriendsScene"));
  const Ref<FriendDataHolder> friends = FriendDataHolder::Instance();
  ASSERT_TRUE(Until([&] { return !friends->AssistList().empty(); }));
  EXPECT_TRUE(World::Find("Empty")) << "a new player has no friends";

  const Api::PlayerGuestSummary somebody = friends->AssistList().front();
  const auto status = [&] {
    const Api::PlayerGuestSummary* const now = friends->FindGuestData(somebody.GuestKey);
    return now ? FriendStatusType(now->Status) : FriendStatusType::NONE;
  };
  World::Find("Somebody")->Get<Toggle>()->SetOn(true);
  StepFrames(2);
  constexpr const char* keys[] = {"Zero", "One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine"};
  for (const char digit : somebody.GuestKey) Press(keys[digit - '0']);
  Press("Nine");
  Press("Erase");
  Press("Find");
  ASSERT_TRUE(Until([] { return World::Find("Found"); }));
  ASSERT_TRUE(Until([&] { return World::Find("Found")->GetBelow("Who")->GetBelow<Text>()->text == somebody.Name; }));
  Press("Request");
  ASSERT_TRUE(Until([&] { return status() == FriendStatusType::RequestFromUser; }));
  EXPECT_TRUE(Until([] { return !World::Find("Request")->Get<Button>()->isUsable; })) << "once is enough";

  World::Find("FromUser")->Get<Toggle>()->SetOn(true);
  ASSERT_TRUE(Until([] { return World::Find("Cancel"); }));
  EXPECT_FALSE(World::Find("Cancel")->Parent()->GetBelow("Answer")->IsActive()) << "only the other one can accept it";
  Press("Cancel");
  ASSERT_TRUE(Until([&] { return status() == FriendStatusType::NotFriend; }));
  ASSERT_TRUE(Until([] { return World::Find("Empty"); }));
  World::Find("Somebody")->Get<Toggle>()->SetOn(true);
  EXPECT_TRUE(Until([] { return World::Find("Request")->Get<Button>()->isUsable; })) << "he can be asked again";
}

TEST_F(FriendsScreen, StayInTheirListWhenOneOfThemGetsAHeart) {
  ASSERT_TRUE(LogIn());
  harbor->game->Enter([&](server::Game& game) {
    server::Player& me = game.Get(DataManager::Instance()->PlayerId());
    for (const server::Player* other : server::GuestsFor(me))
      me.Change<server::Friend>(other->id).Status = int(FriendStatusType::IsFriend);
    me.Save();
  });
  GameManager::Instance()->ChangeScene("FriendsScene");
  ASSERT_TRUE(Comes("FriendsScene"));
  ASSERT_TRUE(Until([] { return World::Find<VX::VX_FsmScrollView>(); }));
  const auto list = World::Find<VX::VX_FsmScrollView>();
  ASSERT_TRUE(Until([&] { return list->IsMovableScroll(); }));
  list->SetScrollPositionByIndex(1, true);
  const vec2 place = list->GetScrollPosition();
  const size_t friends = list->Rows().size();
  list->GetCellByIndex(2)->Object()->GetBelow("Heart")->GetBelow<Button>()->Clicked();
  ASSERT_TRUE(Until([&] { return list->Rows().size() < friends; })) << "who has a heart sits above the others";
  EXPECT_EQ(list->GetScrollPosition(), place);
}

// Both look at each other's page, and the other one is always faster.
TEST_F(FriendsScreen, AProfileFollowsWhatTheOtherPlayerHasDoneMeanwhile) {
  using enum FriendStatusType;
  ASSERT_TRUE(LogIn());
  int me = DataManager::Instance()->PlayerId(), other = 0;
  harbor->game->Enter([&](server::Game& game) {
    other = server::GuestsFor(game.Get(me)).front()->id;
    Session<OutGameData>().SelectGuestData = server::GuestOf(game.Get(me), game.Get(other));
  });
  GameManager::Instance()->ChangeScene("GuestProfileScene");
  ASSERT_TRUE(Comes("GuestProfileScene"));
  const auto offers = [](const char* name) {
    const Ref<GameObject> button = World::Find(name);  // none while it is hidden
    return button ? button->GetBelow<Text>()->text : "";
  };
  const struct {
    std::optional<FriendStatusType> meanwhile;  // what the other player has made of their relationship
    const char *pressed, *first, *second;       // and what the two buttons offer then
  } cases[] = {{{}, "Second", "WRD70090018", ""},
               {NotFriend, "First", "", "WRD70090008"},
               {RequestToUser, "Second", "WRD70090009", "WRD80000876"},
               {NotFriend, "Second", "", "WRD70090008"}};
  for (int round = 0; round < 2; ++round)
    for (const auto& [meanwhile, pressed, first, second] : cases) {
      SCOPED_TRACE(Format("round {0}, {1} for {2}{3}", round, pressed, first, second));
      if (meanwhile)
        harbor->game->Enter([&, status = *meanwhile](server::Game& game) {
          for (const bool isMine : {true, false}) {
            server::Player& player = game.Get(isMine ? me : other);
            const int whom = isMine ? other : me;
            if (status == NotFriend) player.All<server::Friend>().Remove(whom);
            else player.Change<server::Friend>(whom).Status = int(isMine ? RequestToUser : RequestFromUser);
            player.Save();
          }
        });
      Press(pressed);
      const auto text = [](const std::string& id) { return id.empty() ? "" : TextOf(id); };
      EXPECT_TRUE(Until([&] { return offers("First") == text(first) && offers("Second") == text(second); }))
          << offers("First") << ", " << offers("Second");
    }
}
}  // namespace
}  // namespace Live
