#include <gtest/gtest.h>

#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
// The server has its files under the same names.
TEST(ResourceNames, AreHashesOfTheWholePath) {
  const auto name = ResourceManagerLogic::GetFileName;
  for (const auto& [key, path] : {std::pair{"resource3d/models/a", "/ja/android/resource3d/models/a"},
                                  {"common/score/b", "/common/score/b"},
                                  {"commonx/y", "/commonx/y"},
                                  {"by_platform/a", "/by_platform/a"},
                                  {"Common/a", "/ja/android/common/a"}})
    EXPECT_EQ(ResourceManagerLogic::GetResourceUrlFileName(key), name(path)) << key;
  EXPECT_EQ(ResourceManagerLogic::GetResourceSqliteFileName(), name("/ja/a.db"));
  EXPECT_EQ(name("/COMMON"), "1ed97ec3bcd02907ceced5b546c543416bb038b6");
}
}  // namespace Live
