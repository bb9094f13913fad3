// How fond the five are of each other, and how many cards the player has, on the page of all members.
#include "engine/text.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/idols.h"

namespace Live {
class MemberTotals : public Component {
  FIELDS_OF(MemberTotals, Component, hearts_, cards_, persons_)

 public:
  void Start() override {
    int all = 0;
    for (size_t i = 0; i < persons_.size(); ++i) {
      const int hearts = Idols::HeartsOf(int(i) + 1);
      persons_[i]->text = std::to_string(hearts);
      all += hearts;
    }
    hearts_->text = Format("{0:N0}", all);
    cards_->text = Format("{0}/{1}", PlayerDataUtility::GetPlayerCardCount(), Player().PlayerInfo.CardBoxSize);
  }

 private:
  Ref<Text> hearts_, cards_;
  std::vector<Ref<Text>> persons_;
};
REGISTER(MemberTotals)
}  // namespace Live
