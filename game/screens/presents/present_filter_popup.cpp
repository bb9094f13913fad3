#include "game/screens/presents/present_filter_popup.h"

namespace Live {
REGISTER(PresentFilterPopup)

static void Mark(const std::vector<Ref<Toggle>>& toggles, const std::set<int>& chosen) {
  for (size_t i = 0; i < toggles.size(); ++i) toggles[i]->SetOn(chosen.empty() || chosen.contains(int(i) + 1));
}
static std::set<int> Marked(const std::vector<Ref<Toggle>>& toggles) {
  std::set<int> chosen;
  for (size_t i = 0; i < toggles.size(); ++i)
    if (toggles[i]->IsOn()) chosen.insert(int(i) + 1);
  return chosen.size() == toggles.size() ? std::set<int>() : chosen;
}

void PresentFilterPopup::Open(Ref<PresentScreen> screen) {
  screen_ = screen;
  ShowChoice(screen->Filter());
  staysOpen = true;
  Answered.Add(this, [this](bool isYes) {
    if (!isYes) return ShowChoice({});  // the other button only resets the choice
    if (screen_) screen_->Choose(Choice());
    Close();
  });
  Open();
}
void PresentFilterPopup::ShowChoice(const PresentFilter& filter) {
  expiries_[size_t(filter.expiry)]->SetOn(true);
  Mark(rarities_, filter.rarities);
  Mark(attributes_, filter.attributes);
  (filter.isNewestFirst ? newest_ : oldest_)->SetOn(true);
}
PresentFilter PresentFilterPopup::Choice() const {
  PresentFilter choice = screen_->Filter();
  for (size_t i = 0; i < expiries_.size(); ++i)
    if (expiries_[i]->IsOn()) choice.expiry = PresentFilter::Expiry(i);
  choice.rarities = Marked(rarities_);
  choice.attributes = Marked(attributes_);
  choice.isNewestFirst = newest_->IsOn();
  return choice;
}
}  // namespace Live
