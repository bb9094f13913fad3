// Loads downloaded pictures by their type and ids:
//
//   ImageUtility::LoadAsset(jacket_, ImageType::Jacket, {musicId});
#pragma once

#include <vector>

#include "game/data/assets/asset_load_utility.h"
#include "game/data/config/game_enums.h"
#include "game/resources/loading/resource_manager.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::ImageUtility {
enum class ImageType {
  NONE,
  card_l = 10,
  card_s = 11,
  card_st = 12,
  card_h = 13,
  card_g = 14,
  card_sql = 15,
  card_sqm = 16,
  card_sqs = 17,
  card_u = 18,
  chr_sp = 30,
  chr_c = 33,
  chr_sqll = 34,
  chr_sql = 35,
  chr_sqm = 36,
  chr_sqs = 37,
  chr_cs = 38,
  chr_pic = 39,
  sd_l = 52,
  sd_s = 53,
  cos_l = 54,
  cos_s = 55,
  item_m = 56,
  Jacket = 57,
  title = 58,
  Story_Banner = 59,
  Story_Character_Story = 60,
  Live_Campaign_Banner = 61,
  Background = 62,
  ms_st = 63,
  ms_cp = 64,
  title_c = 65,
  item_strengthen = 66,
  cs_st = 67,
  es_st = 68,
  mn_comic = 69,
  mn_comic_tmb = 70,
  tr_pop = 71,
  gacha_tmb = 73,
  gacha_l = 74,
  item_l = 76,
  background_live = 77,
  musictitle = 78,
  team_st = 80,
  gacha_tips = 81,
  lgb_bg = 90,
  lgb_m = 91,
  lgb_l = 92,
  lgb_cp_bg = 93,
  lgb_cp_logo = 94,
  evt_bg = 100,
  evt_bnr = 101,
  evt_intro = 102,
  evt_item = 103,
  evt_logo = 104,
  sys_noti_sql = 110,
  sys_sound_sql = 111,
  first_pop = 112,
  item_gl = 120,
  item_gs = 121,
  background_ms = 122,
  notification = 130,
  fs_bg = 140
};
NAMES(ImageType, NONE, card_l, card_s, card_st, card_h, card_g, card_sql, card_sqm, card_sqs, card_u, chr_sp, chr_c,
      chr_sqll, chr_sql, chr_sqm, chr_sqs, chr_cs, chr_pic, sd_l, sd_s, cos_l, cos_s, item_m, Jacket, title,
      Story_Banner, Story_Character_Story, Live_Campaign_Banner, Background, ms_st, ms_cp, title_c, item_strengthen,
      cs_st, es_st, mn_comic, mn_comic_tmb, tr_pop, gacha_tmb, gacha_l, item_l, background_live, musictitle, team_st,
      gacha_tips, lgb_bg, lgb_m, lgb_l, lgb_cp_bg, lgb_cp_logo, evt_bg, evt_bnr, evt_intro, evt_item, evt_logo,
      sys_noti_sql, sys_sound_sql, first_pop, item_gl, item_gs, background_ms, notification, fs_bg)
using Keys = std::vector<int>;

// Loads a picture into an image. With delayLoadMode it waits until all other requests are answered.
inline constexpr int LateWeight = 100;  // of requests that wait so
void LoadAsset(const Ref<VX::VX_ImageCustom>& target, ImageType imageType, const Keys& keys,
               VX::VX_ImageCustom::EndAction loadComplete = nullptr, bool delayLoadMode = false);
void LoadAsset(const Ref<VX::VX_ImageCustom>& target, const AssetLoadUtility::LoadAssetInfo& info,
               VX::VX_ImageCustom::EndAction loadComplete = nullptr, bool delayLoadMode = false);
// Downloads the file without loading it. The callback receives the path, which is empty after a failure.
void Download(ImageType imageType, const Keys& keys, Ref<Thing> owner,
              VX::VX_ResourceManager::PathCallback loadComplete = nullptr);
// Loads a picture and passes on its handle, whose Resource is none after a failure. The picture stays in memory as long
// as the dependant.
void LoadResource(ImageType imageType, const Keys& keys, Ref<Thing> dependant,
                  std::function<void(const VX::VX_SpriteCustom&)> loadComplete);

// The names on the resource server, in the player's language; empty for an unknown type.
AssetLoadUtility::LoadAssetInfo GetLoadAssetInfo(ImageType imageType, Keys keys);

// Names of sprites.
std::string GetRarityBadgeSpriteName(RarityType rarityType);
std::string GetAttributeIconSpriteName(AttributeType attributeType);
enum class ExchangeIconSizeType { size24, size36 };
NAMES(ExchangeIconSizeType, size24, size36)
std::string GetExchangeItemTinyIconSpriteName(ExchangeIconSizeType sizeType, ItemType itemType, int itemId);
}  // namespace Live::ImageUtility

namespace Live {
Ref<Sprite> AttributeSign(int attribute);  // the icon of an AttributeType from 1 to 3
Ref<Sprite> RarityBadge(int rarity);       // the badge of a RarityType
Ref<Sprite> CardFrame(int rarity);         // the frame of a card of it
}  // namespace Live
