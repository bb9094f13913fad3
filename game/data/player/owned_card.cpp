#include "game/data/player/owned_card.h"

namespace Live {
bool CardChoice::Shows(const OwnedCard& card) const {
  const Live::MasterCard& master = *card.master;
  const auto isAmong = [](const std::set<int>& chosen, int value) { return chosen.empty() || chosen.contains(value); };
  return (!person || person == master.CharacterId) && isAmong(rarities, master.CardRarity) &&
         isAmong(attributes, master.Attribute) && (!canEvolve || master.AfterEvolveId) &&
         (!canPractice || card.level < card.MaxLevel());
}

std::pair<int, int> CardChoice::Rank(const OwnedCard& card) const {
  using Live::CardParameterType;
  const auto by = [&](CardParameterType type) { return std::pair(card.values[size_t(type)], card.level); };
  switch (key) {
    case Key::Received: return {card.number, 0};
    case Key::Rarity: return {card.master->CardRarity, card.level};
    case Key::Level: return {card.level, card.master->CardRarity};
    case Key::Member: return {-card.master->CharacterId, card.master->CardRarity};
    case Key::Life: return by(CardParameterType::Life);
    case Key::Vocal: return by(CardParameterType::Vocal);
    case Key::Dance: return by(CardParameterType::Dance);
    case Key::Visual: return by(CardParameterType::Visual);
    case Key::Physical: return by(CardParameterType::Physical);
    case Key::Mental: return by(CardParameterType::Mental);
  }
  return {};
}
}  // namespace Live
