#include "game/screens/cards/card_choice.h"

#include <gtest/gtest.h>

#include "game/data/session/session.h"
#include "game/data/settings/local_data_manager.h"
#include "testing/folder.h"

namespace Live {
namespace {
TEST(CardChoice, KeepsEachButtonAsItIs) {
  const TestFolder folder;
  for (const bool canEvolve : {false, true})
    for (const std::set<int>& rarities :
         std::vector<std::set<int>>{{}, {7}, {8}, {1, 3, 5, 7}, {1, 2, 3, 4, 5, 6, 7, 8}}) {
      CardChoice{.rarities = rarities, .canEvolve = canEvolve}.Save();
      EXPECT_EQ(CardChoice::Load().rarities, rarities) << canEvolve;
      EXPECT_EQ(CardChoice::Load().canEvolve, canEvolve);
    }
  // Machines choose from four rarities, each with its evolved cards.
  LocalDataManager::Instance()->localData.outGameSettingData._cardRarityNarrowData = RarityBitFlg::UR;
  EXPECT_EQ(CardChoice::Load().rarities, (std::set{7, 8}));
  VX::SingletonBehaviourBase::RemoveAllSingleton();
}
}  // namespace
}  // namespace Live
