#include "game/screens/presents/present_box.h"

#include <algorithm>

#include "game/data/master/queries/cards.h"

namespace Live {
static bool IsOn(PresentTab tab, ItemType type) {
  using enum ItemType;
  const bool isTicket =
      type == GachaTicket || type == MiniGamePlayTicket || type == ExchangeTicket || type == RehearsalTicket;
  switch (tab) {
    case PresentTab::All: return true;
    case PresentTab::Card: return type == Card;
    case PresentTab::Ticket: return isTicket;
    case PresentTab::Item: return !isTicket && type != Card;
  }
  return true;
}

std::vector<Api::PlayerPresent> PresentFilter::Choose(const std::vector<Api::PlayerPresent>& box) const {
  std::vector<Api::PlayerPresent> chosen;
  for (const Api::PlayerPresent& present : box) {
    if (!IsOn(tab, ItemType(present.ItemType))) continue;
    if (expiry != Expiry::All && (present.ExpireTime != 0) != (expiry == Expiry::Yes)) continue;
    const bool isCard = present.ItemType == int(ItemType::Card);
    if (isCard && (!rarities.empty() || !attributes.empty())) {
      const auto* const card = MasterDataDatabase::FetchOne<&MasterCard::CardId>(present.ItemId);
      if (card && !rarities.empty() && !rarities.contains(card->CardRarity)) continue;
      if (card && !attributes.empty() && !attributes.contains(card->Attribute)) continue;
    }
    chosen.push_back(present);
  }
  if (isNewestFirst) std::ranges::reverse(chosen);
  return chosen;
}
int PresentFilter::Choices() const { return (expiry != Expiry::All) + !rarities.empty() + !attributes.empty(); }
}  // namespace Live
