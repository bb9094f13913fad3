// A dot for each of the player's teams; that of the shown one is dark.
#include "engine/image.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/cards/memory_data_holder.h"
#include "game/ui/look.h"

namespace Live {
class UnitPages : public Component {
  FIELDS_OF(UnitPages, Component, dot_)

 public:
  void Start() override {
    numbers_ = PlayerDataUtility::GetUnitNoList();
    for (size_t i = 0; i < numbers_.size(); ++i) dots_.push_back(i ? Copy(dot_, Object()) : dot_);
  }
  void Update() override {
    const int now = MemoryDataHolder::currentUnitNo();
    if (std::exchange(shown_, now) == now) return;
    for (size_t i = 0; i < dots_.size(); ++i) dots_[i]->color = numbers_[i] == now ? Color(Look::ink) : Color(off);
  }

 private:
  static constinit const NamedColor off;
  Ref<Plate> dot_;
  std::vector<Ref<Plate>> dots_;
  std::vector<int> numbers_;
  int shown_ = -1;
};
constinit const NamedColor UnitPages::off("off");
REGISTER(UnitPages)
}  // namespace Live
