#include "game/data/master/queries/card_search.h"

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/cards.h"

namespace Live {
std::vector<int> MasterCardUtility::FindCardIds(int characterId, AttributeType attribute, RarityBitFlg rarities) {
  std::vector<int> ids;
  for (const MasterCard& card : MasterDataDatabase::FetchAll<MasterCard>())
    if ((!characterId || card.CharacterId == characterId) &&
        (attribute == AttributeType::NONE || card.Attribute == int(attribute)) &&
        (int(GameEnumUtility::RarityTypeConvToBitflg(RarityType(card.CardRarity))) & int(rarities)))
      ids.push_back(card.CardId);
  return ids;
}
}  // namespace Live
