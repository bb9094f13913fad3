#include "engine/log.h"

#include <gtest/gtest.h>

#include "engine/machine.h"
#include "engine/tween.h"
#include "engine/world.h"

using namespace engine;

namespace {
// Fails in every way in which a component can fail.
class Clumsy : public Component {
  FIELDS_OF(Clumsy, Component, lost_)

 public:
  void Awake() override { lost_->Destroy(); }
  void Start() override {
    StartTask(Fall());
    Rung.Add(this, [this] { lost_->Destroy(); });
    Animate(this, 0, 1, 0, [this](float) { lost_->Destroy(); });
  }
  void Update() override { Fail("tired"); }
  void Ring() {
    Rung();
    Assert(lost_, "no bell");
  }

 private:
  Task Fall() {
    co_await NextFrame();
    lost_->Destroy();
  }
  Event<> Rung;
  Ref<GameObject> lost_;
};
REGISTER(Clumsy, &Clumsy::Ring)

ACTION(DropVase, Ref<GameObject> _lost) { _lost->Destroy(); }
Task DropSoon(Ref<GameObject> lost) {
  co_await NextFrame();
  lost->Destroy();
}
STAYING_ACTION(DropLater, Ref<GameObject> _lost) { StartTask(DropSoon(_lost)); }

TEST(Log, ErrorsSayWhereTheyHappened) {
  static std::string log;
  log.clear();
  logSink = [](LogLevel, std::string_view text) { log.append(text) += '\n'; };
  ObjectDocument document;
  ReadDocument(
      Json(R"({"name": "Shop", "children": {"Shelf": {"Clumsy": {}, "Machine": {"states": {"Open": {"actions": [
  {"DropVase": {}},
  {"DropLater": {}}]}}}}}})",
           "shop.json"),
      document);
  const Ref<GameObject> model = MakeTemplate(document), shop = Copy(model);
  World::Step();
  World::Step();
  shop->Child("Shelf")->Send("Ring");
  const std::string shelf = " on Shop(Clone)/Shelf", clumsy = " of (anonymous namespace)::Clumsy" + shelf,
                    none = ": call through an empty Ref<engine::GameObject>\n";
  for (const std::string& line :
       {"Awake" + clumsy + none, "a tween" + clumsy + none, "a task" + clumsy + none,
        "a listener in Ring" + clumsy + none, "no bell, in Ring" + clumsy + "\n", "Update" + clumsy + ": tired\n",
        "OnEnter of DropVase" + shelf + ", shop.json:2" + none, "DropLater" + shelf + ", shop.json:3 in a task"})
    EXPECT_NE(log.find(line), log.npos) << line << "is not in\n" << log;
  model->Destroy();
  shop->Destroy();
  World::Step();
  logSink = nullptr;
}

TEST(Log, PrintsARepeatedMessageLessAndLessOften) {
  testing::internal::CaptureStderr();
  for (int i = 0; i < 7; ++i) PrintLog(LogLevel::Warning, "the shelf is empty");
  EXPECT_EQ(
      testing::internal::GetCapturedStderr(),
      "warning: the shelf is empty\nwarning: the shelf is empty (2 times)\nwarning: the shelf is empty (4 times)\n");
}
}  // namespace
