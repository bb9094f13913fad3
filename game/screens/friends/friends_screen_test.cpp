// The friends' screen, which only has documents.
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "game/screens/friends/friend_data_holder.h"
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
}
}  // namespace
}  // namespace Live
