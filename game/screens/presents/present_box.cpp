#include "game/screens/presents/present_box.h"

#include <algorithm>

#include "game/data/master/queries/cards.h"

namespace Live {
std::set<int> TypesOn(PresentTab tab) {
  using enum ItemType;
  const std::set<int> tickets{int(GachaTicket), int(MiniGamePlayTicket), int(ExchangeTicket), int(RehearsalTicket)};
  switch (tab) {
    case PresentTab::All: return {};
    case PresentTab::Card: return {int(Card)};
    case PresentTab::Ticket: return tickets;
    case PresentTab::Item: break;
  }
  std::set<int> others;
  for (int type = int(MaxStaminaRecovery); type <= int(Story); ++type)
    if (type != int(Card) && !tickets.contains(type)) others.insert(type);
  return others;
}

std::vector<Api::PlayerPresent> PresentFilter::Choose(const std::vector<Api::PlayerPresent>& box) const {
  std::vector<Api::PlayerPresent> chosen;
  for (const Api::PlayerPresent& present : box) {
    if (!itemTypes.empty() && !itemTypes.contains(present.ItemType)) continue;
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
