#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/session.h"
#include "game/framework/singleton.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
TEST(RecordActions, TakeOnlyValuesOfTheSameType) {
  const TestFolder folder;
  BasicInGamePrepareData& prepare = Session<BasicInGamePrepareData>();
  prepare.MusicId = 1;
  const struct {
    const char *name, *value;
    int musicId;
  } cases[] = {{"MusicId", "7", 7}, {"MusicId", "\"8\"", 7}, {"musicId", "9", 7}, {"UnitData", "9", 7}};
  for (const auto& [name, value, musicId] : cases) {
    const OneAction set("DataManager_InGamePrepareData_Set",
                        Format(R"("propertyName": "{0}", "setValue": {1})", name, value), {});
    EXPECT_EQ(prepare.MusicId, musicId) << name << value;
  }
  const OneAction twice("DataManager_InGamePrepareData_Set", R"("propertyName": "CostRate", "setValue": "Twice")", {});
  EXPECT_EQ(NameOf(prepare.CostRate), "Twice");
  prepare.Difficulty = DifficultyType::Hard;
  const OneAction read("DataManager_InGamePrepareData_Get", R"("propertyName": "Difficulty")", {"getValue"});
  EXPECT_EQ(read.Get<DifficultyType>("getValue"), DifficultyType::Hard);
  const OneAction none("DataManager_InGamePrepareData_Get", R"("propertyName": "GuestData")", {"getValue"});
  EXPECT_EQ(none.State(), "Done") << "there is no guest";
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
