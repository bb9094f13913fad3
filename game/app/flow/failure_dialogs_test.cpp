#include "game/app/flow/failure_dialogs.h"

#include <gtest/gtest.h>

#include "engine/io/test_folder.h"
#include "engine/platform/screen.h"
#include "game/data/settings/local_data_manager.h"
#include "game/resources/resource_host.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
namespace {
Ref<Dialog> Shown() {
  for (int i = 0; i < 120; ++i) World::Step(Now.real + Now.delta, false);
  return VX::VX_UI_PopupManager::FindForegroundPopup().As<Dialog>();
}

TEST(FailureDialogs, TellWhatNobodyElseTells) {
  const TestFolder folder;
  Screen::Open({});
  FailureDialogs::Instance();
  struct : ResourceHost {
    std::string ResourceUrl() const override { return {}; }
    std::string MasterUrl() const override { return {}; }
  } host;
  int retries = 0;
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(host.ShowError("404", false, [&] { ++retries; }));
  LocalDataManager::NotSaved();

  Ref<Dialog> dialog = Shown();
  ASSERT_TRUE(dialog);
  EXPECT_EQ(retries, 0);
  dialog->Answered(true);
  EXPECT_EQ(retries, 2) << "one dialog for both";
  dialog = Shown();
  ASSERT_TRUE(dialog) << "then the settings";
  dialog->Answered(true);
  EXPECT_FALSE(Shown());

  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
  EXPECT_FALSE(host.ShowError("404", false, [] {}));
}
}  // namespace
}  // namespace Live
