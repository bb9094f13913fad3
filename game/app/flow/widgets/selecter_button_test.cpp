#include "game/app/flow/widgets/selecter_button.h"

#include <gtest/gtest.h>

namespace Live {
namespace {
class Numbers : public SelecterButtonBase<int> {
  FIELDS_OF(Numbers, SelecterButtonBase<int>)

 public:
  std::string shown;

 protected:
  std::vector<int> CreateDataList() override { return {10, 20, 30}; }
  void OnChangedData(const int& number) override { shown += std::to_string(number) + " "; }
};
REGISTER(Numbers)

TEST(SelecterButton, StopsAtTheEndsOrGoesRound) {
  using enum MoveSelecterDir;
  for (const bool isLoop : {false, true}) {
    const Ref<Numbers> numbers = GameObject::Make("Numbers")->Add<Numbers>();
    numbers->isLoop = isLoop;
    EXPECT_EQ(numbers->currentData(), 10);
    EXPECT_EQ(numbers->IsMovePossible(Prev), isLoop);
    for (const MoveSelecterDir way : {Prev, Next, Next}) numbers->Move(way);
    EXPECT_EQ(numbers->shown, isLoop ? "10 30 10 20 " : "10 10 20 30 ");
    numbers->Object()->Destroy();
  }
  World::Step();
}

TEST(SelecterButton, KeepsItsChoiceWhenOthersGo) {
  const Ref<Numbers> numbers = GameObject::Make("Numbers")->Add<Numbers>();
  numbers->ChangeByData(30);
  numbers->FilterData([](int number) { return number != 10; });
  EXPECT_EQ(numbers->currentData(), 30);
  EXPECT_EQ(numbers->dataListIndex(), 1);
  numbers->FilterData([](int number) { return number != 30; });
  EXPECT_EQ(numbers->currentData(), 20);
  numbers->RefreshData({});
  EXPECT_EQ(numbers->currentData(), 0) << "there is none";
  numbers->Object()->Destroy();
  World::Step();
}
}  // namespace
}  // namespace Live
