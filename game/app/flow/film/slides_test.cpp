#include "game/app/flow/film/slides.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "testing/documents.h"
#include "testing/resource_server.h"

namespace Live {
namespace {
TEST(SlidesTest, PassesOverWhatIsMissingAndEndsOnce) {
  const TestFolder folder;
  Screen::Open({});
  ResourceServer server;
  for (const int card : {1, 3}) server.Put(Format("card/card_h/card_h_{0:00000000}", card), Hidden(TwoPixels()));
  ASSERT_TRUE(server.BringUpToDate());
  const Ref<GameObject> object = ObjectFrom(R"({
    "name": "Slides",
    "components": [{"is": "Slides", "with": {"images": ["A", "B"], "pictures": [
      {"cardId": 1, "seconds": 2}, {"cardId": 2, "seconds": 30}, {"cardId": 3, "seconds": 2}]}}],
    "children": [{"name": "A", "components": [{"is": "VX_ImageCustom"}]},
                 {"name": "B", "components": [{"is": "VX_ImageCustom"}]}]})");
  const Ref<Slides> film = object->Get<Slides>();
  int ends = 0;
  film->Ended.Add(film, [&] { ++ends; });
  film->Play();
  const double since = Now.time;
  EXPECT_TRUE(server.StepUntil([&] { return ends > 0; }));
  EXPECT_LT(Now.time - since, 20);
  EXPECT_EQ(film->Position(), film->Length());
  film->Play();
  StepSeconds(1);
  film->Stop();
  StepSeconds(5);
  EXPECT_EQ(ends, 1);
  object->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
