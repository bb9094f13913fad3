#include "game/app/flow/widgets/evolve_board.h"

#include "game/app/flow/game_system.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/tables/voices.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/modal_manager.h"

namespace Live {
REGISTER(EvolveNeed)
REGISTER(EvolveBoard)

void EvolveNeed::Show(const ItemData& item, bool isFree) {
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::item_m, {int(item.ItemType), item.ItemId});
  name_->text = item.SimpleItemName();
  const int held = isFree ? item.UseCount : item.Count;
  count_->text = Format("<color={0}>{1}</color><size=15>/{2}</size>", held < item.UseCount ? "#C92C45" : "#0B7F64",
                        held, item.UseCount);
  missing_->SetActive(held < item.UseCount);
}

void EvolveBoard::Show(const Api::PlayerCard& card, bool isFree) {
  using enum ImageUtility::ImageType;
  old_ = MasterCardUtility::FetchMasterCard(card.CardId);
  new_ = old_ && old_->AfterEvolveId ? MasterCardUtility::FetchMasterCard(old_->AfterEvolveId) : nullptr;
  if (!new_) return;
  ImageUtility::LoadAsset(before_, card_u, {old_->CardId});
  ImageUtility::LoadAsset(after_, card_u, {new_->CardId});
  ImageUtility::Download(card_h, {new_->CardId}, this);  // for the result
  for (const Ref<Image>& frame : frames_) frame->sprite = CardFrame(old_->CardRarity);
  for (const Ref<Image>& attribute : attributes_)
    attribute->sprite =
        BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetAttributeIconSpriteName(AttributeType(old_->Attribute)));
  level_->text = Format("Lv.{0}", card.Level);
  const auto materials = PlayerDataUtility::FindMasterEvolveMaterialList(old_->CardRarity, old_->Attribute);
  for (size_t i = 0; i < needs_.size(); ++i) {
    needs_[i]->Object()->SetActive(bool(materials[i]));
    if (materials[i]) needs_[i]->Show(*materials[i], isFree);
  }
  const auto total = [&](const MasterCard* master) {
    const auto values = MasterCardUtility::CardParameter(master, card.Level, true, card.LimitBreak, {});
    return Format("{0:N0}", values[size_t(CardParameterType::All)]);
  };
  mostBefore_->text = std::to_string(MasterCardBaseUtility::FindMaxLevel(old_->CardRarity));
  mostAfter_->text = std::to_string(MasterCardBaseUtility::FindMaxLevel(new_->CardRarity));
  totalBefore_->text = total(old_);
  totalAfter_->text = total(new_);
}

// The five lines wipe from the board to the new picture.
Task EvolveBoard::ShowResult() {
  if (!new_) {
    next->Clicked();
    co_return;
  }
  const Ref<GameSystem> system = GameSystem::Instance();
  const Blocked untilSeen(VX::ModalType::Common);
  SoundUtility::PlaySe(SEConst::MissionClear);
  co_await system->Cover();
  Answer<bool> loaded;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {new_->CardId}, loaded);
  const auto badge = [](const MasterCard& card) {
    return BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetRarityBadgeSpriteName(RarityType(card.CardRarity)));
  };
  rarityBefore_->sprite = badge(*old_);
  rarityAfter_->sprite = badge(*new_);
  title_->text = new_->CardName();
  if (const auto voices = MasterDataDatabase::FetchOne<&MasterVoiceSet::VoiceSetId>(new_->VoiceId))
    line_->text = Quoted(voices->TextHomeVoice4());
  for (const Ref<GameObject>& part : board_) part->SetActive(false);
  result_->SetActive(true);
  co_await loaded;
  co_await system->Uncover();
  co_await Seconds(0.4f);
}
}  // namespace Live
