/*
 * Checks that a row's values must be added before they can be set, and that copies of a variable
 * share one row.
 */
#include "game/ui/common_data.h"

#include <gtest/gtest.h>

using namespace VX;

TEST(CommonDataTest, OnlyAddedValuesCanBeSet) {
  CommonData row(4);
  row.dic.SetValue("level", 1);
  EXPECT_TRUE(row.dic.GetValue("level").IsNone());
  row.dic.Add("level", 2);
  // The failed second Add must leave the 2 in place.
  EXPECT_ANY_THROW(row.dic.Add("level", 3));
  EXPECT_EQ(row.dic.GetValue("level").As<int>(), 2);
  row.dic.SetValue("level", 5);
  EXPECT_EQ(row.dic.GetValue("level").As<int>(), 5);
  EXPECT_TRUE(row.dic.GetValue("name").IsNone());
}

TEST(CommonDataTest, OneRowIsSeenThroughEveryVariable) {
  const auto row = std::make_shared<CommonData>(0);
  // Copying the Value copies the shared pointer, not the row.
  const Value variable = row, copy = variable;
  copy.As<std::shared_ptr<CommonData>>()->waitUpdate = true;
  EXPECT_TRUE(row->waitUpdate);
}
