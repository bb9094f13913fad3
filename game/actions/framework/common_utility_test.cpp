#include "game/actions/framework/common_utility.h"

#include <gtest/gtest.h>

namespace {
TEST(Copies, ShareTheirObjectsUnlessTheyAreDeep) {
  const std::vector numbers{std::make_shared<int>(7), std::shared_ptr<int>()};
  const auto shallow = HXBase::Extension::ListExtension::ShallowCopy(&numbers, false);
  const auto deep = DeepCopyExtension::DeepCopy(numbers);
  *numbers[0] = 8;
  EXPECT_EQ(*shallow->at(0), 8);
  EXPECT_EQ(*deep.at(0), 7);
  EXPECT_FALSE(deep.at(1));
  EXPECT_EQ(HXBase::Extension::ListExtension::FindByOrder(numbers, 2), nullptr);
}
}  // namespace
