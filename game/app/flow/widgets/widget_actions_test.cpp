#include "engine/platform/screen.h"
#include "game/app/flow/widgets/animation_slider.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
struct WidgetActions : testing::Test {
  WidgetActions() { Screen::Open({}); }
  ~WidgetActions() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  TestFolder folder;
};

// Redraws itself in two frames.
class SlowPart : public Component, public IUIRefreshAsync, public IUIRefreshWaitComplete {
 public:
  Task RefreshAsync() override {
    for (drawn = 0; drawn < 2; ++drawn) co_await NextFrame();
  }
  void Refresh(std::function<void()> complete) override { end = std::move(complete); }
  int drawn = 0;
  std::function<void()> end;
};
REGISTER(SlowPart)

TEST_F(WidgetActions, TellWhereSomethingIsNew) {
  const std::vector<std::string> all{"LiveNewIcon",       "StoryNewIcon",          "GachaNewIcon", "mainStoryNewIcon",
                                     "eventStoryNewIcon", "characterStoryNewIcon", "isPoint"};
  PlayerData& player = Player();
  const auto told = [&] {
    const OneAction ask("LIVE_CommonFooter_SetNewIcon", "", all);
    std::string on;
    for (const std::string& name : all)
      if (ask.Get<bool>(name)) on += name + " ";
    return on;
  };
  EXPECT_EQ(told(), "");
  player.isNewLiveMusic = 1;
  EXPECT_EQ(told(), "LiveNewIcon ");
  player.isNewLiveMusic = 0;
  player.PlayerEventStoryList = {{.State = 2}, {.State = 1}};
  EXPECT_EQ(told(), "StoryNewIcon eventStoryNewIcon isPoint ");
  player.PlayerEventStoryList.clear();
  const int64_t now = ServerClock::CurrentTimeNum();
  player.GachaScheduleList = {{.GachaId = 1, .GachaType = 1, .StartTime = now - 9, .EndTime = now + 99},
                              {.GachaId = 2, .GachaType = 3, .StartTime = now - 99, .EndTime = now - 9}};
  EXPECT_EQ(told(), "") << "one is never new, the other one is over";
  player.GachaScheduleList[1].EndTime = now + 99;
  EXPECT_EQ(told(), "GachaNewIcon isPoint ");
}

TEST_F(WidgetActions, KnowTheMenuBar) {
  const auto told = [] {
    return OneAction("LIVE_CommonFooter_Exist", "", {}, {"existEvent", "notExistEvent"}).State() +
           NameOf(OneAction("LIVE_CommonFooter_GetState", "", {"footerState"}).Get<FooterState>("footerState"));
  };
  EXPECT_EQ(told(), "notExistEventNONE");
  CommonFooterManager::Instance()->CommonFooter()->ChangeFooterMode(FooterMode::AlwaysVisible);
  EXPECT_EQ(told(), "existEventActive");
  const OneAction close("LIVE_CommonFooter_SetActive", R"("isFooterActive": false)", {});
  EXPECT_EQ(told(), "existEventDeactive");
}

TEST_F(WidgetActions, WaitForPartsThatRedrawThemselves) {
  const Ref<Machine> machine = RunMachine(R"({"variables": {"part": null}, "states": {
      "Rest": {},
      "Steps": {"actions": [{"LIVE_IUIRefreshAsync": {"refreshTargetGo": {"variable": "part"}}}], "finished": "Rest"},
      "Call": {"actions": [{"LIVE_IUIRefreshWaitComplete": {
        "refreshTargetGo": {"variable": "part"}, "refreshCompleteEvent": "Complete"}}], "finished": "Rest"},
      "Complete": {}
    }, "anywhere": {"Steps": "Steps", "Call": "Call", "Complete": "Complete"}})",
                                          "SlowPart");
  const Ref<SlowPart> part = machine->Object()->Get<SlowPart>();
  for (const char* event : {"Steps", "Call"}) {
    machine->Send(Id(event));
    EXPECT_TRUE(machine->State() == "Rest") << "without a part the machine goes on";
  }
  machine->Set("part", machine->Object());
  machine->Send("Steps");
  World::Step();
  EXPECT_TRUE(machine->State() == "Steps");
  World::Step();
  World::Step();
  EXPECT_TRUE(machine->State() == "Rest" && part->drawn == 2);
  machine->Send("Call");
  EXPECT_TRUE(machine->State() == "Call");
  part->end();
  EXPECT_TRUE(machine->State() == "Complete");
  machine->Object()->Destroy();
  World::Step();
}

TEST_F(WidgetActions, MoveSlidersBetweenValues) {
  const Ref<GameObject> object = GameObject::Make("Slider");
  object->Add<Slider>();
  const Ref<AnimationSlider> slider = object->Add<AnimationSlider>();
  slider->MaxValue = 200;
  slider->MinValue = 100;
  slider->NowValue = 150;
  EXPECT_EQ(object->Get<Slider>()->Value(), 0);
  slider->Refresh();
  EXPECT_EQ(object->Get<Slider>()->Value(), 0.5f);
  slider->animationDuration = 1;
  slider->Animate(100, 300);
  EXPECT_EQ(object->Get<Slider>()->Value(), 0);
  for (int i = 0; i < Now.rate / 2; ++i) World::Step();
  EXPECT_NEAR(object->Get<Slider>()->Value(), 0.5f, 0.05f);
  while (slider->IsAnimating()) World::Step();
  EXPECT_EQ(object->Get<Slider>()->Value(), 1);
  for (const auto& [times, shown] : {std::pair(1.5f, 0.5f), {2, 1}, {-0.25f, 0.75f}, {0, 0}}) {
    slider->SetSliderValue(times);
    EXPECT_EQ(object->Get<Slider>()->Value(), shown) << times;
  }

  const Ref<Machine> machine = RunMachine(R"({"variables": {"bar": null, "exp": 30}, "states": {
      "Rest": {},
      "Show": {"actions": [{"LIVE_AnimationSlider_SetValue_int": {"animationSlider": {"variable": "bar"},
        "MaxValue": 40, "NowValue": {"variable": "exp"}, "forceRefresh": true}}]}
    }, "anywhere": {"Show": "Show"}})");
  machine->Set("bar", object);
  machine->Send("Show");
  EXPECT_EQ(object->Get<Slider>()->Value(), 0.75f);
  machine->Object()->Destroy();
  object->Destroy();
}
}  // namespace
}  // namespace Live
