#include "game/screens/gacha/staging/gacha_animation_card.h"

#include <algorithm>

#include "engine/tween.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/loading/loading_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/strengthening.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(GachaAnimationCard)

using Api::GachaLotResult;

// ---- the drawn card

GachaResourceUtility::RarityWithAttributeData GachaResourceUtility::GetRarityAndAttributeByItemType(ItemType type,
                                                                                                    int id) {
  if (type == ItemType::Strengthen) {
    const auto* const item = MasterStrengthenItemUtility::FetchMasterStrengthenItem(id);
    if (item) return {RarityType(item->StrengthenItemRarity)};
  }
  const MasterCard* const card = type == ItemType::Card ? MasterCardUtility::FetchMasterCard(id) : nullptr;
  if (card) return {RarityType(card->CardRarity), AttributeType(card->Attribute)};
  return {};
}

GachaAnimationCardData::GachaAnimationCardData(const GachaLotResult& result)
    : type(ItemType(result.Type)),
      id(result.Id),
      rarity(GachaResourceUtility::GetRarityAndAttributeByItemType(type, id).rarity),
      isNew(result.NewFlag),
      card(type == ItemType::Card ? MasterCardUtility::FetchMasterCard(id) : nullptr) {}

std::vector<GachaAnimationCardData> GachaAnimationCardDataUtil::CreateListByLotData(
    const std::vector<GachaLotResult>& results) {
  std::vector<GachaAnimationCardData> list(results.begin(), results.end());
  std::erase_if(list, [](const auto& data) { return data.type == ItemType::Card && !data.card; });
  std::ranges::stable_sort(list, {}, &GachaAnimationCardData::IsRare);
  return list;
}

Task GachaResourceUtility::DownloadResources(std::vector<GachaLotResult> results) {
  std::vector<std::string> keys;
  for (const GachaLotResult& result : results) {
    const bool isCard = ItemType(result.Type) == ItemType::Card;
    const std::string key =
        isCard ? ImageUtility::GetLoadAssetInfo(ImageUtility::ImageType::card_h, {result.Id}).assetKey
               : ImageUtility::GetLoadAssetInfo(ImageUtility::ImageType::item_gl, {result.Type, result.Id}).assetKey;
    if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
  }
  if (keys.empty()) co_return;
  Answer<bool> isThere;
  GameSystem::Instance()->LoadingManager()->MultipleDownload(keys, isThere);
  co_await isThere;
}

// ---- the back of a card

void GachaAnimationCard::InitData(const GachaAnimationCardData& data) {
  constexpr const char* backs[] = {"Item", "N", "R", "SR", "UR"};
  back_->sprite = BuiltIn<Sprite>(
      Format("screens/gacha/pictures/card_Back_{0}", backs[data.card ? (int(data.rarity) + 1) / 2 : 0]));
}
void GachaAnimationCard::LieDown(vec2 place, float after) {
  const Ref<GameObject> card = Object();
  card->localPosition = {place.x, 480, 0};
  Animate(card, card->localPosition, vec3(place, 0), 0.3f, Ease::OutBack).After(after);
  StartTask([after]() -> Task {
    co_await Seconds(after);
    SoundSystem::Manager()->PlaySe("gacha_card", true);
  });
}
Task GachaAnimationCard::Turn() {
  const Ref<GameObject> card = Object();
  card->MoveToLast();
  SoundSystem::Manager()->PlaySe("gacha_card");
  Animate(card, card->localPosition, vec3(0, 20, 0), 0.24f, Ease::OutCubic);
  engine::Turn(card, vec3(0), 0.24f);
  co_await Animate(card, card->localScale, vec3(1.5f), 0.24f, Ease::OutCubic);
  co_await Animate(card, card->localScale, vec3(0, 1.6f, 1), 0.18f, Ease::InQuad);
  card->SetActive(false);
}
}  // namespace Live
