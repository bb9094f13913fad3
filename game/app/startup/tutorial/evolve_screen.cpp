// The first evolution of a new player's leader. It costs nothing.
#include "engine/canvas.h"
#include "game/api/api_call_manager.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/tables/voices.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/framework/utility/string_utility.h"
#include "game/sound/sound_utility.h"

namespace Live {
// A material, and how many are needed.
class EvolveNeed : public Component {
  FIELDS_OF(EvolveNeed, Component, picture_, name_, count_)

 public:
  void Show(const ItemData& item) {
    ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::item_m, {int(item.ItemType), item.ItemId});
    name_->text = item.SimpleItemName();
    count_->text = Format("{0}/{0}", item.UseCount);
  }

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_, count_;
};
REGISTER(EvolveNeed)

class EvolveScreen : public Component {
  FIELDS_OF(EvolveScreen, Component, before_, after_, level_, needs_, mostBefore_, mostAfter_, totalBefore_,
            totalAfter_, arrow_, evolve_, board_, result_, picture_, rarityBefore_, rarityAfter_, title_, line_, next_)

 public:
  void Start() override {
    next_->Clicked.Add(this, WakeUpTransitionManager::GoOn);
    evolve_->Clicked.Add(this, [this] {
      StartTask(ApiCallManager::Instance()->TutorialLiveStepEvolve([this](const auto&) { ShowResult(); }));
    });
    const auto& units = DataManager::Instance()->PlayerData.UnitList;
    const Api::PlayerCard* const leader =
        units.empty() ? nullptr : PlayerDataUtility::FindPlayerCard(units.front().MainCardNoList.front());
    if (!leader) return;
    old_ = MasterCardUtility::FetchMasterCard(leader->CardId);
    new_ = old_ && old_->AfterEvolveId ? MasterCardUtility::FetchMasterCard(old_->AfterEvolveId) : nullptr;
    if (new_) ShowBoard(*leader);
  }

 private:
  void ShowBoard(const Api::PlayerCard& leader) {
    using enum ImageUtility::ImageType;
    ImageUtility::LoadAsset(before_, card_u, {old_->CardId});
    ImageUtility::LoadAsset(after_, card_u, {new_->CardId});
    ImageUtility::Download(card_h, {new_->CardId}, this);  // for the result
    level_->text = Format("Lv.{0}", leader.Level);
    const auto materials = PlayerDataUtility::FindMasterEvolveMaterialList(old_->CardRarity, old_->Attribute);
    for (size_t i = 0; i < needs_.size(); ++i) {
      needs_[i]->Object()->SetActive(bool(materials[i]));
      if (materials[i]) needs_[i]->Show(*materials[i]);
    }
    const auto total = [&](const MasterCard* card) {
      const auto values = MasterCardUtility::CardParameter(card, leader.Level, true, leader.LimitBreak, {});
      return Format("{0:N0}", values[size_t(CardParameterType::All)]);
    };
    mostBefore_->text = std::to_string(MasterCardBaseUtility::FindMaxLevel(old_->CardRarity));
    mostAfter_->text = std::to_string(MasterCardBaseUtility::FindMaxLevel(new_->CardRarity));
    totalBefore_->text = total(old_);
    totalAfter_->text = total(new_);
    const vec3 above = arrow_->localPosition + vec3(0, 20, 0);
    Animate(arrow_, arrow_->localPosition, above, 0.4f, Ease::Linear).Loop(-1, true);
  }

  void ShowResult() {
    if (!new_) return WakeUpTransitionManager::GoOn();
    ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {new_->CardId});
    const auto badge = [](const MasterCard& card) {
      return BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetRarityBadgeSpriteName(RarityType(card.CardRarity)));
    };
    rarityBefore_->sprite = badge(*old_);
    rarityAfter_->sprite = badge(*new_);
    title_->text = new_->CardName();
    if (const auto voices = MasterDataDatabase::FetchOne<&MasterVoiceSet::VoiceSetId>(new_->VoiceId))
      line_->text = "「" + HXBase::Utility::StringUtility::Replace(voices->TextHomeVoice4(), "\n", "") + "」";
    for (const Ref<GameObject>& part : board_) part->SetActive(false);
    result_->SetActive(true);
    SoundUtility::PlaySe(SEConst::Decision);
  }

  Ref<VX::VX_ImageCustom> before_, after_;
  Ref<Text> level_;
  std::vector<Ref<EvolveNeed>> needs_;
  Ref<Text> mostBefore_, mostAfter_, totalBefore_, totalAfter_;
  Ref<GameObject> arrow_;  // shows what to tap
  Ref<Button> evolve_;
  std::vector<Ref<GameObject>> board_;
  Ref<GameObject> result_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> rarityBefore_, rarityAfter_;
  Ref<Text> title_, line_;
  Ref<Button> next_;
  const MasterCard *old_ = nullptr, *new_ = nullptr;
};
REGISTER(EvolveScreen)
}  // namespace Live
