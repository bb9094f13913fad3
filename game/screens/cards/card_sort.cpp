#include "game/screens/cards/card_sort.h"

#include "game/data/master/master_text.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/cards/card_choice.h"

namespace Live {
REGISTER(CardSort)

void CardSort::Lead(Ref<CardAlbum> album) {
  album_ = album;
  ShowChoice();
  const auto listen = [this](const Ref<Toggle>& toggle, auto change) {
    toggle->Clicked.Add(this, [this, change, toggle = toggle.Get()] {
      change(toggle->IsOn());
      ShowChoice();
      album_->Rearrange();
      Tell();
    });
  };
  const auto order = [&](const Ref<Toggle>& toggle, auto change) {
    listen(toggle, [change](bool) {
      CardOrder order = CardOrder::Load();
      change(order);
      order.Save();
    });
  };
  order(rising_, [](CardOrder& order) { order.isRising = true; });
  order(falling_, [](CardOrder& order) { order.isRising = false; });
  for (size_t i = 0; i < keys_.size(); ++i) order(keys_[i], [i](CardOrder& order) { order.key = i; });
  const auto filter = [&](const Ref<Toggle>& toggle, auto change) {
    listen(toggle, [change](bool isOn) {
      CardChoice choice = CardChoice::Load();
      change(choice, isOn);
      choice.Save();
    });
  };
  filter(canEvolve_, [](CardChoice& choice, bool isOn) { choice.canEvolve = isOn, choice.hasNewForm = false; });
  filter(hasNewForm_, [](CardChoice& choice, bool isOn) { choice.hasNewForm = isOn, choice.canEvolve = false; });
  filter(canPractice_, [](CardChoice& choice, bool isOn) { choice.canPractice = isOn; });
  filter(isLocked_, [](CardChoice& choice, bool isOn) { choice.isLocked = isOn; });
  const auto filterBy = [&](const std::vector<Ref<Toggle>>& toggles, std::set<int> CardChoice::*chosen) {
    for (size_t i = 0; i < toggles.size(); ++i)
      filter(toggles[i], [i, chosen](CardChoice& choice, bool isOn) {
        if (isOn) (choice.*chosen).insert(int(i) + 1);
        else (choice.*chosen).erase(int(i) + 1);
      });
  };
  filterBy(rarities_, &CardChoice::rarities);
  filterBy(attributes_, &CardChoice::attributes);
  reset_->Clicked.Add(this, [this] {
    CardChoice().Save();
    CardOrder().Save();
    ShowChoice();
    album_->Rearrange();
    Tell();
  });
  Tell();
}

void CardSort::ShowChoice() {
  const CardChoice choice = CardChoice::Load();
  const CardOrder order = CardOrder::Load();
  (order.isRising ? rising_ : falling_)->SetOn(true);
  keys_[order.key]->SetOn(true);
  for (size_t i = 0; i < rarities_.size(); ++i) rarities_[i]->SetOn(choice.rarities.contains(int(i) + 1));
  for (size_t i = 0; i < attributes_.size(); ++i) attributes_[i]->SetOn(choice.attributes.contains(int(i) + 1));
  canEvolve_->SetOn(choice.canEvolve);
  canPractice_->SetOn(choice.canPractice);
  isLocked_->SetOn(choice.isLocked);
  hasNewForm_->SetOn(choice.hasNewForm);
}
void CardSort::Tell() {
  const std::string count = Format("{0:N0}", album_->DataSortList().size());
  found_->text = Format(TextOf("WRD70050040"), count);
  show_->text = Format(TextOf("WRD70050041"), count);
}
}  // namespace Live
