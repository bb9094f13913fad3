// A drawn card for the staging, with its back.
#pragma once

#include "engine/image.h"
#include "game/api/records/shop/gacha.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/tables/cards.h"

namespace Live {
struct GachaAnimationCardData {
  explicit GachaAnimationCardData(const Api::GachaLotResult& result);
  ItemType type;
  int id;
  RarityType rarity = RarityType::NONE;  // of cards, and of items that strengthen them
  bool isNew;
  const MasterCard* card = nullptr;  // none: it is an item

  bool IsRare() const { return card && rarity >= RarityType::UR; }
  int Lines() const { return IsRare() ? 5 : (int(rarity) + 1) / 2; }  // that sound for it
};
namespace GachaAnimationCardDataUtil {
// In the order in which they are shown: the rare ones come last.
std::vector<GachaAnimationCardData> CreateListByLotData(const std::vector<Api::GachaLotResult>& results);
}  // namespace GachaAnimationCardDataUtil

class GachaAnimationCard : public Component {
  FIELDS_OF(GachaAnimationCard, Component, back_)

 public:
  void InitData(const GachaAnimationCardData& data);
  void LieDown(vec2 place, float after);  // drops from above
  Task Turn();                            // comes forward and shows its other side

 private:
  Ref<Image> back_;
};

namespace GachaResourceUtility {
// Everything that the staging shows of these is on the device when the task ends, or the player has given it up.
Task DownloadResources(std::vector<Api::GachaLotResult> results);

struct RarityWithAttributeData {
  RarityType rarity = RarityType::NONE;
  AttributeType attribute = AttributeType::NONE;
};
RarityWithAttributeData GetRarityAndAttributeByItemType(ItemType type, int id);
}  // namespace GachaResourceUtility
}  // namespace Live
