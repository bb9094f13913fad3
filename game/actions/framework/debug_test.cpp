#include "game/actions/framework/debug.h"

#include <gtest/gtest.h>

#include "engine/world.h"

namespace VX {
namespace {
std::string told;

TEST(Debug, SilencesInformationButNoErrors) {
  logSink = [](LogLevel, std::string_view text) { (told += text) += '\n'; };
  logging = false;
  LogInfo("all is well");
  const auto object = GameObject::Make("Stage");
  VX_Debug::LogError("no {light}", object);
  object->DestroyNow();
  VX_Debug::LogError("nowhere", object);
  VX_Debug::LogErrorFormat("column {0}: {1}", "card_id", 7);
  EXPECT_FALSE(VX_Debug::Assert(object, "it is gone"));
  EXPECT_TRUE(VX_Debug::Assert(true, "this holds"));
  EXPECT_EQ(told, "no {light} (GameObject on Stage)\nnowhere\ncolumn card_id: 7\nit is gone\n");
  World::Step();
}
}  // namespace
}  // namespace VX
