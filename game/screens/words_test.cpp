// The words of machines, each with nothing but its events, as in a document that somebody has just begun.
#include <set>

#include "engine/detail/document.h"
#include "game/app/flow/game_manager.h"
#include "testing/actions.h"
#include "testing/api_calls.h"

namespace Live {
namespace {
struct Words : ApiWay {
  void SetUp() override {
    ApiWay::SetUp();
    GameManager::Instance();
    LogIn();
  }
};

// Words that lead away from the screen, or end the program.
bool Leaves(const std::string& word) {
  for (const char* part : {"Scene", "Title", "WakeUp", "Tutorial", "TestPlay", "ClearManager", "Initialize", "_Quite"})
    if (word.find(part) != word.npos) return true;
  return false;
}
std::vector<std::string> EventsOf(const Class& type, Action& action) {
  std::vector<std::string> events;
  for (const Field& field : action.Parameters(type).second->fields)
    if (field.type == &typeOf<EventName>) events.push_back(field.name);
  return events;
}

TEST_F(Words, EndWithTheirResultOrAnEvent) {
  std::set<std::string> waiting;
  int count = 0;
  for (const Class* const type : AllClasses()) {
    const std::string name(type->name);
    const Own<Thing> made(type->isComponent || !type->make ? nullptr : type->make());
    auto* const action = made ? dynamic_cast<Action*>(&*made) : nullptr;
    const bool isWord = name.starts_with("LIVE_") || name.starts_with("VX") || name.starts_with("DataManager_");
    if (!action || !isWord || Leaves(name)) continue;  // others belong to tests
    ++count;
    const OneAction word(name, "", {}, EventsOf(*type, *action));
    int idle = 0;  // frames in which not even the server is at work
    ASSERT_TRUE(StepUntil(
        [&] {
          idle = IsWorkUnderWay() ? 0 : idle + 1;
          return word.State() != "It" || idle > 100;
        },
        Now.real))
        << name;
    if (word.State() == "It") waiting.insert(name);
  }
  EXPECT_GT(count, 400);
  EXPECT_EQ(waiting, (std::set<std::string>{"LIVE_GameManager_OnBackKey", "LIVE_HomeActions_WaitApiCompleted",
                                            "LIVE_LocalDataManager_OnSavedEvent", "LIVE_SystemPopup_Open",
                                            "LIVE_TipsScrollViewIconUpdate", "LIVE_UpdateTipsData"}))
      << "only these wait for something that does not happen here";
}
}  // namespace
}  // namespace Live
