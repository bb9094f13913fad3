#include "game/screens/shop/recover_stamina.h"

#include "testing/api_calls.h"

namespace Live {
namespace {
struct RecoverStaminaTest : ApiWay {};
// Reads the dialogs later than the player leaves the screen, as when another dialog leads to the title.
struct LateReader : Reader {
  std::function<void()> close;
  void ShowDialog(const std::string&, const std::string&, const std::string&, std::function<void()> closed) override {
    close = std::move(closed);
  }
};
struct EmptyScreen : ShopRecoverStamina {
  void Start() override {}
  void Update() override {}
};

TEST_F(RecoverStaminaTest, ARefusalThatIsReadAfterTheScreenHasEndedReachesNobody) {
  LogIn();
  LateReader late;
  apiHost = &late;
  const Ref<EmptyScreen> screen = GameObject::Make("Screen")->Add<EmptyScreen>();
  bool isTold = false;
  screen->UseRecoverStaminaItem({{.ItemId = 1, .Count = 1}}, nullptr, [&] { isTold = true; });
  ASSERT_TRUE(Until([&] { return bool(late.close); }));
  screen->Object()->DestroyNow();
  late.close();
  EXPECT_FALSE(isTold);
}
}  // namespace
}  // namespace Live
