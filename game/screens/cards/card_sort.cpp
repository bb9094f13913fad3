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
  Tell();
  const auto listen = [this](const Ref<Toggle>& toggle, auto change) {
    toggle->Changed.Add(this, [this, change](bool isOn) {
      change(Session<CardChoice>(), isOn);
      album_->Rearrange();
      Tell();
    });
  };
  const auto order = [&](const Ref<Toggle>& toggle, auto change) {
    listen(toggle, [change](CardChoice&, bool isOn) {
      CardOrder order = CardOrder::Load();
      change(order, isOn);
      order.Save();
    });
  };
  order(rising_, [](CardOrder& order, bool isOn) { order.isRising = isOn; });
  listen(canEvolve_, [](CardChoice& choice, bool isOn) { choice.canEvolve = isOn; });
  listen(canPractice_, [](CardChoice& choice, bool isOn) { choice.canPractice = isOn; });
  listen(isLocked_, [](CardChoice& choice, bool isOn) { choice.isLocked = isOn; });
  listen(hasNewForm_, [](CardChoice& choice, bool isOn) { choice.hasNewForm = isOn; });
  for (size_t i = 0; i < keys_.size(); ++i)
    order(keys_[i], [i](CardOrder& order, bool isOn) {
      if (isOn) order.key = i;
    });
  const auto listenToAll = [&](const std::vector<Ref<Toggle>>& toggles, std::set<int> CardChoice::*chosen) {
    for (size_t i = 0; i < toggles.size(); ++i)
      listen(toggles[i], [i, chosen](CardChoice& choice, bool isOn) {
        if (isOn) (choice.*chosen).insert(int(i) + 1);
        else (choice.*chosen).erase(int(i) + 1);
      });
  };
  listenToAll(rarities_, &CardChoice::rarities);
  listenToAll(attributes_, &CardChoice::attributes);
  reset_->Clicked.Add(this, [this] {
    Session<CardChoice>() = {.person = Session<CardChoice>().person};
    CardOrder().Save();
    ShowChoice();
  });
}

void CardSort::ShowChoice() {
  const CardChoice choice = Session<CardChoice>();  // the toggles change it meanwhile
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
