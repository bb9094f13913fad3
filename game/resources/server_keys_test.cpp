#include "game/resources/server_keys.h"

#include <gtest/gtest.h>

#include "testing/folder.h"
#include "testing/local_server.h"
#include "testing/resource_files.h"

namespace Live {
namespace {
TEST(ServerKeysTest, AreNotWaitedForWhenTheFilesAreThere) {
  const TestFolder folder;
  RudeServer silent("", true);
  setenv("GOSEN_SERVER", silent.At("/").c_str(), 1);
  Files::Write(ServerFileManager::DbFilePath(), "a list");
  Thing owner;
  bool isAnswered = false;
  AskForServerKeys(&owner, [&](const auto& keys) { isAnswered = !keys; });
  const double began = Now.real;
  for (int i = 0; i < 600 && !isAnswered; ++i) {
    World::Step(Now.real + 0.1, false);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_TRUE(isAnswered);
  EXPECT_LT(Now.real - began, 10);
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
