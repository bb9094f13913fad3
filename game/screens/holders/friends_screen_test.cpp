// The friends' screen, which only has documents.
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "engine/world.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/screens/holders/friend_data_holder.h"
#include "testing/frames.h"
#include "testing/harbor.h"

namespace Live {
namespace {
bool Until(auto holds) {
  using Clock = std::chrono::steady_clock;
  const auto began = Clock::now();
  const double from = Now.real;
  while (!holds()) {
    const double passed = std::chrono::duration<double>(Clock::now() - began).count();
    if (passed > 30) return false;
    World::Step(from + passed, false);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}
void Press(const std::string& name) {
  const Ref<GameObject> object = World::Find(name);
  ASSERT_TRUE(object) << name;
  object->GetBelow<Button>()->Clicked();
}

TEST(FriendsScreen, FindsSomebodyAndTakesTheRequestBack) {
  static Harbor& harbor = *new Harbor;
  EXPECT_GT(harbor.now, 0);
  Screen::Open({});
  ProjectInitializer::Initialize();
  bool isReady = false;
  WakeUpManager::Instance()->LogIn([&] { isReady = true; });
  ASSERT_TRUE(Until([&] { return isReady; }));
  GameManager::Instance()->ChangeScene("FriendsScene");
  ASSERT_TRUE(Until([] {
    return !GameManager::Instance()->IsChanging() && GameManager::Instance()->CurrentSceneName() == "FriendsScene";
  }));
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

  World::Find("FromUser")->Get<Toggle>()->SetOn(true);
  ASSERT_TRUE(Until([] { return World::Find("Cancel"); }));
  EXPECT_FALSE(World::Find("Cancel")->Parent()->GetBelow("Answer")->IsActive()) << "only the other one can accept it";
  Press("Cancel");
  ASSERT_TRUE(Until([&] { return status() == FriendStatusType::NotFriend; }));
  ASSERT_TRUE(Until([] { return World::Find("Empty"); }));

  GameManager::Instance()->currentScene->Object()->GetScene()->Unload();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  VX::SingletonBase::RemoveAllSingleton();
  StepFrames(2);
}
}  // namespace
}  // namespace Live
