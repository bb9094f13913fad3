#include "game/live/screens/live_loading.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "engine/world.h"

using namespace Live;
using namespace Live::InGame;

// The lines never tell more than what is ready, and a fast machine leaves time to read.
TEST(LiveLoading, ThePageStaysUntilAllIsReadyAndRead) {
  Screen::Open();
  Scene::Active()->SetFrameRate(60);
  const auto loading = Copy(BuiltIn<LiveLoading>("live/loading"));
  const Ref<GameObject> page = loading->Object()->Child("Page");
  const auto lines = page->GetBelow<Ui::FillingLines>(Search::All);
  loading->Open({});
  const double opened = Now.time;
  loading->next = 0.4f;
  for (int i = 0; i < 60; ++i) World::Step();
  EXPECT_FLOAT_EQ(lines->share, 0.4f);

  loading->StartTask(loading->Close());
  while (page->IsActive()) World::Step();
  EXPECT_FLOAT_EQ(lines->share, 1);
  EXPECT_GT(Now.time, opened + 1);
  while (loading) World::Step();  // the last line has left the screen
}
