#include "engine/platform/screen.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/flow/popups/popup_sequence.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/actions.h"

namespace Live {
namespace {
std::string told;

// Tells its object's name, and stops the others when that is "Stop".
class NamedNotice : public PopupProcessBase {
  FIELDS_OF(NamedNotice, PopupProcessBase)

 public:
  Task Execute(PopupProcessFinishDelegate callback) override {
    const std::string name = Object()->name;
    told += name + " ";
    callback(name == "Stop" ? SequenceChangeState::Failure : SequenceChangeState::Success);
    co_return;
  }
};
REGISTER(NamedNotice)

TEST(PopupActions, RunNoticesUntilOneStopsThem) {
  for (const bool stops : {false, true}) {
    told.clear();
    const Ref<Machine> machine = RunMachine(R"({
      "variables": [{"name": "a", "value": null}, {"name": "none", "value": null}, {"name": "b", "value": null}],
      "states": [
        {"name": "Rest", "on": [{"event": "Go", "to": "Run"}]},
        {"name": "Run", "on": [{"event": "All", "to": "All"}, {"event": "Stopped", "to": "Stopped"}], "actions": [
          {"is": "LIVE_PopupSequence_ExecuteTarget", "with": {
            "popupProcessList": [{"variable": "a"}, {"variable": "none"}, {"variable": "b"}],
            "allCompleteEvent": "All", "stopEvent": "Stopped"}}]},
        {"name": "All"}, {"name": "Stopped"}]})");
    std::vector<Ref<GameObject>> notices;
    for (const char* name : {stops ? "Stop" : "First", "Last"}) {
      notices.push_back(GameObject::Make(name));
      notices.back()->Add<NamedNotice>();
    }
    machine->Set("a", notices[0]);
    machine->Set("b", notices[1]);
    machine->Send("Go");
    World::Step();
    EXPECT_EQ(machine->State().Text(), stops ? "Stopped" : "All");
    EXPECT_EQ(told, stops ? "Stop " : "First Last ");
    for (const Ref<GameObject>& notice : notices) notice->Destroy();
    machine->Object()->Destroy();
    World::Step();
  }
}

TEST(PopupActions, SendTheEventOfTheButton) {
  Screen::Open({});
  for (const char* answer : {"Yes", "No", "Back"}) {
    const Ref<Machine> machine = RunMachine(R"({
      "variables": [{"name": "popup", "value": null}],
      "states": [
        {"name": "Rest", "on": [{"event": "Go", "to": "Ask"}]},
        {"name": "Ask", "on": [{"event": "Yes", "to": "Yes"}, {"event": "No", "to": "No"}, {"event": "Back", "to": "Back"}],
         "actions": [{"is": "LIVE_CommonPopup_Open", "with": {
           "mainText": "?", "targetCommonPopupObject": {"variable": "popup"}, "backKeyCallback": "Back",
           "buttonArray": [{"buttonText": "Yes", "buttonColor": "Red", "buttonEvent": "Yes"},
                           {"buttonText": "No", "buttonColor": "Blue", "buttonEvent": "No"}]}}]},
        {"name": "Yes"}, {"name": "No"}, {"name": "Back"}]})");
    const Ref<CommonPopup> popup = CommonPopup::Create();
    machine->Set("popup", popup->Object());
    machine->Send("Go");
    for (int i = 0; i < 20; ++i) World::Step();
    if (std::string_view(answer) == "Back") popup->OnBackKey();
    else popup->Object()->GetBelow(answer)->Get<Button>()->Clicked();
    for (int i = 0; i < 20; ++i) World::Step();
    EXPECT_EQ(machine->State().Text(), answer);
    machine->Object()->Destroy();
    World::Step();
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
