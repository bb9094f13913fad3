// What holds for all actions that machines know, in the whole game.
#include <deque>

#include "engine/machine.h"
#include "engine/program.h"
#include "game/app/flow/loading/loading_screens.h"
#include "game/ui/lists/fsm_views.h"
#include "testing/actions.h"
#include "testing/documents.h"
#include "testing/played_game.h"

namespace Live {
namespace {
using engine::Type;

// A value that an author may give: `number`, or whatever the type calls so. Empty: documents have none of this type.
std::string ValueOf(const Type& type, int number) {
  // Names come before the kind, so a named type is written as a word even if it is stored as a
  // number. The last name is taken whatever `number` is: EventPointRankingCategory gives "Reward".
  if (type.names) return "\"" + std::string(type.names().all.back().first) + "\"";
  switch (type.kind) {
    case Type::Bool: return "true";
    case Type::Whole:
    case Type::Real: return std::to_string(number);
    case Type::Text: return "\"" + std::to_string(number) + "\"";
    case Type::Name: return "\"Menu.Film\"";
    case Type::Reference: return "\"\"";  // the machine's own object
    case Type::List: {
      // A list gets one entry, so 1 becomes [1]. If its entries cannot be written, neither can the
      // list, and the emptiness is passed on.
      const std::string one = ValueOf(*type.of, number);
      return one.empty() ? "" : "[" + one + "]";
    }
    case Type::Floats: {
      // One 1 for each float in the type: 12 bytes give [1, 1, 1]. `number` plays no part.
      std::string all = "1";
      for (size_t i = 1; i < type.size / sizeof(float); ++i) all += ", 1";
      return "[" + all + "]";
    }
    case Type::Maybe:
    case Type::Parameter: return ValueOf(*type.of, number);
    default: return "";
  }
}

// A machine that does this until "Leave" comes. Its object is a list with an empty place and a row without values. Each
// event leads to the state "Told", also after the action was left.
std::string Document(Class& type, std::optional<int> number) {
  // This instance serves only to ask for the parameters. The cast to a reference throws if the
  // class is no Action, so callers have to sort out other classes first.
  const Own<Thing> made(type.make());
  std::string with, variables, anywhere = R"("Work": "Work", "Leave": "Left")";
  for (const Field& field : dynamic_cast<Action&>(*made).Parameters(type).second->fields) {
    const std::string name = "\"" + field.name + "\"", separator = with.empty() ? "" : ", ";
    const bool isOutput = field.type->kind == Type::Parameter && !field.type->items;
    // Without a number the inputs are left out of the document altogether, which tries the action
    // with missing parameters.
    const std::string value = number && !isOutput ? ValueOf(*field.type, *number) : "";
    // Events are given in every run, each under its parameter's own name, and each leads to "Told"
    // from anywhere. An event that is sent too late thereby becomes visible in the machine's
    // state.
    if (field.type == &typeOf<EventName>) {
      with += separator + name + ": " + name;
      anywhere += ", " + name + R"(: "Told")";
    } else if (!value.empty()) {
      with += separator + name + ": " + value;
    } else if (isOutput) {
      // An output is bound to a variable of the same name, which has to be declared and starts as
      // null.
      variables += (variables.empty() ? "" : ", ") + name + ": null";
      with += separator + name + R"(: {"variable": )" + name + "}";
    }
  }
  return R"({"name": "It", "size": [300, 400], "VX_FsmScrollView": {"content": "Rows", "cellBase": "Rows/Cell"},
             "children": {"Rows": {"children": {"Cell": {"size": [300, 100], "VX_FsmScrollViewCell": {}}}}},
             "Machine": {"variables": {)" +
         variables + R"(}, "anywhere": {)" + anywhere + R"(}, "states": {"Rest": {}, "Left": {}, "Told": {},
             "Work": {"actions": [{")" +
         std::string(type.name) + R"(": {)" + with + "}}]}}}}";
}

struct EveryAction : PlayedGame {
  static void Open(const std::string& scene) {
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_TRUE(LogIn());
    GameManager::Instance()->ChangeScene(scene);
    ASSERT_TRUE(Comes(scene));
  }
  // Without the sign of a download, which may run behind the page.
  static std::set<std::string> SeenOnPage() {
    EXPECT_TRUE(Until([] { return !World::Find<ProgressScreen>(); }));
    return Seen();
  }
};

TEST_F(EveryAction, IsOverWhenItsStateWasLeft) {
  const std::string page = "PlayerTitleScene";
  Open(page);
  std::deque<std::pair<std::string_view, Ref<Machine>>> left;
  // Checks and destroys the oldest machines until `rest` are left. Each action adds three, so a
  // rest of 60 keeps the last 20 actions listening while others are tried.
  const auto forget = [&](size_t rest) {  // the oldest ones, who had time to hear something
    for (; left.size() > rest; left.pop_front()) {
      const auto& [action, machine] = left.front();
      // An action may have destroyed its own object, and then there is no state to check.
      if (!machine) continue;
      EXPECT_FALSE(machine->State() == "Told") << action;
      machine->Object()->Destroy();
    }
  };
  for (Class* type : AllClasses()) {
    const Own<Thing> made(type->isComponent || !type->make ? nullptr : type->make());
    if (!made || !dynamic_cast<Action*>(&*made)) continue;
    SCOPED_TRACE(type->name);
    // Three runs for each action: without inputs, with 1, and with -1, which also tries indices
    // and ids that cannot exist.
    for (const std::optional<int> number : {std::optional<int>(), {1}, {-1}}) {
      const Ref<GameObject> object = ObjectFrom(Document(*type, number));
      // An action may change the scene. The machine has to outlive that, or a late event could not
      // be noticed.
      object->KeepBeyondScenes();
      object->Get<VX::VX_FsmScrollView>()->Activate({nullptr, std::make_shared<VX::CommonData>(1)});
      const Ref<Machine> machine = left.emplace_back(type->name, object->Get<Machine>()).second;
      machine->Send("Work");
      // One step lets the action begin, but calls that take longer are still under way when the
      // state is left.
      World::Step();
      // "Leave" works from any state, so an action that has properly sent its event by now ends in
      // "Left" too. Only an event after this line can still bring "Told".
      if (machine) machine->Send("Leave");
      // Among the actions may be one that ends the program, which would end the test as well.
      Program::CancelEnd();
    }
    forget(60);
    // If an action led to another scene, the game is started afresh, so that the next action
    // begins from the same page.
    if (Scene() == page) continue;
    Restart();
    Open(page);
  }
  // The last machines have had little time so far. They get two seconds to hear something before
  // all the rest are checked.
  StepSeconds(2);
  forget(0);
}

TEST_F(EveryAction, ThatRefreshesAPageDoesSoAgainAndAgain) {
  for (const auto& [scene, page, way] : {std::tuple("MemberNoteScene", "Notes", "WaitComplete"),
                                         {"PlayerTitleScene", "Titles", "Async"},
                                         {"GachaTopScene", "Scout", "WaitComplete"}}) {
    Open(scene);
    StepSeconds(1);
    // Taken after a second of rest, so that the comparison starts from a page that has settled.
    const auto before = SeenOnPage();
    const Ref<Machine> machine = RunMachine(
        R"({"variables": {"page": null}, "anywhere": {"Go": "Work"}, "states": {"Rest": {}, "Done": {}, "Work": {
            "actions": [{"LIVE_IUIRefresh)" +
        std::string(way) + R"(": {"refreshTargetGo": {"variable": "page"}}}], "finished": "Done"}}})");
    // The page is a living object that cannot be written in the document, so the variable is
    // declared as null there and filled here.
    machine->Set("page", World::Find(page));
    // The second round starts in "Done". "Go" is accepted from anywhere, so it leads to "Work"
    // from there as well.
    for (int i = 0; i < 2; ++i) {
      machine->Send("Go");
      EXPECT_TRUE(Until([&] { return machine->State() == "Done"; })) << scene;
      StepSeconds(1);
      EXPECT_EQ(SeenOnPage(), before) << scene;
    }
  }
}
}  // namespace
}  // namespace Live
