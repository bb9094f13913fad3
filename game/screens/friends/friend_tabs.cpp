// The tabs of the friends' page: friends, requests to and from the player, and the search.
#include "game/app/flow/widgets/choice_row.h"

namespace Live {
struct FriendTab : Choice<int> {};

class FriendTabs : public Component {
  FIELDS_OF(FriendTabs, Component, tabs)

 public:
  std::vector<Ref<Toggle>> tabs;
  void Start() override {
    const ChoiceRow<FriendTab> row(tabs, 0);
    row.Show();
    row.Listen(this, [] {});  // each tab has its page
  }
};
REGISTER(FriendTabs)
}  // namespace Live
