#include "game/data/settings/local_data_manager.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
TEST(FlagActions, RememberWhatWasSeen) {
  const TestFolder folder;
  const struct {
    const char *action, *with;
    bool isFirst, isSecond;  // {3, "a"} and {3, "b"}
  } steps[] = {{"LIVE_FlagOn", R"("keys": [3, "a"])", true, false},
               {"LIVE_FlagToggle", R"("keys": [3, "b"])", true, true},
               {"LIVE_FlagChange", R"("keys": [3, "a"], "flag": false)", false, true},
               {"LIVE_ClearFlags", R"("keys": [3])", false, false}};
  for (const auto& [action, with, isFirst, isSecond] : steps) {
    const OneAction act(action, R"("category": "seen", )" + std::string(with), {});
    for (const auto& [key, isOn] : {std::pair("a", isFirst), {"b", isSecond}})
      EXPECT_EQ(OneAction("LIVE_IsFlag", Format(R"("category": "seen", "keys": [3, "{0}"])", key), {"result"})
                    .Get<bool>("result"),
                isOn)
          << action << key;
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
