#include "game/data/session/choice.h"

#include <gtest/gtest.h>

#include "game/data/session/data_manager.h"

namespace Live {
namespace {
struct Rate : Choice<int> {};
struct Unit : SavedChoice<&LocalData::outGameSettingData, &OutGameSettingData::_lastUseUnitNo> {};

TEST(Choices, WhatIsNotOfferedIsNotForgotten) {
  const std::vector<int> festival{1, 2, 4}, usual{1, 2};
  EXPECT_EQ(Chosen<Rate>(festival), 1) << "the first one is the usual one";
  Choose<Rate>(4);
  for (int again = 0; again < 2; ++again) {
    EXPECT_EQ(Chosen<Rate>(festival), 4);
    EXPECT_EQ(Chosen<Rate>(usual), 1);
  }
  EXPECT_EQ(Chosen<Rate>({}), 0);

  LeadTo<Rate>(2);
  EXPECT_EQ(Chosen<Rate>(festival), 2);
  ++Session<HomeVisits>().count;
  EXPECT_EQ(Chosen<Rate>(festival), 4) << "his own is back";
  LeadTo<Rate>(2);
  Choose<Rate>(1);
  EXPECT_EQ(Chosen<Rate>(festival), 1) << "what he touches last";

  Choose<Unit>(3);
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  EXPECT_EQ(Chosen<Rate>(festival), 1) << "it lasts until the title";
  EXPECT_EQ(Chosen<Unit>({1, 2, 3}), 3) << "this one for good";
  LocalDataManager::Instance()->DeleteSave();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
}
}  // namespace
}  // namespace Live
