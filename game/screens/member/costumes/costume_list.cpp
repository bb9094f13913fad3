#include "game/screens/member/costumes/costume_list.h"

#include <cmath>

#include "game/data/assets/image_utility.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(CostumeCell)
REGISTER(CostumeList)

void CostumeCell::Show(const CostumeEntry& entry) {
  const MasterCostume* const costume = entry.costume;
  SetSelecting(false);
  hanger_->SetActive(!costume);
  picture->Object()->SetActive(costume);
  plate_->Object()->SetActive(costume);
  name_->Object()->SetActive(costume);
  worn_->SetActive(entry.isWorn);
  had_->SetActive(entry.isHad);
  count_->SetActive(entry.count > 0);
  if (!costume) return;
  if (std::exchange(costumeId_, costume->CostumeId) != costume->CostumeId)
    ImageUtility::LoadAsset(picture, ImageUtility::ImageType::item_m, {int(ItemType::Costume), costume->CostumeId});
  picture->color.a = entry.isHad ? 0.4f : 1;
  name_->text = costume->CostumeName();
  plate_->color = entry.isWorn ? Color(Look::ink) : kWhite;
  name_->color = entry.isWorn ? kWhite : Color(Look::ink);
  number_->text = Format("×{0}", std::min(entry.count, 99));
}
void CostumeCell::SetSelecting(bool isSelecting) {
  frame_->SetActive(isSelecting);
  picture->color.a = isSelecting ? 0.3f : 1;
}

// ---- pulling one out

void CostumeList::OnDown(const Touch& touch) {
  Base::OnDown(touch);
  pressed_ = Pressed() ? Pressed().As<CostumeCell>() : nullptr;
  const CostumeEntry* const entry = GetDataByCell(pressed_);
  if (entry && entry->costume) Touched(*entry);
}
// Within 40 degrees of straight to the left. All other ways move the list.
bool CostumeList::TakesDrag(vec2 way) {
  const CostumeEntry* const entry = GetDataByCell(pressed_);
  const bool isLeft = way.x < 0 && std::abs(way.y) < -way.x * 0.839f && glm::dot(way, way) >= 1;
  if (!carriedCell_ && isLeft && entry && entry->CanBeWorn()) {
    carriedCell_ = pressed_;
    entry_ = *entry;
    ForgetTap();
  }
  return carriedCell_ || Base::TakesDrag(way);
}
void CostumeList::OnBeginDrag(const Touch& touch) {
  if (!carriedCell_) return Base::OnBeginDrag(touch);
  carriedCell_->SetSelecting(true);
  carriedPicture_->sprite = carriedCell_->picture->sprite;
  carried_->SetActive(true);
  OnDrag(touch);
}
void CostumeList::OnDrag(const Touch& touch) {
  if (!carriedCell_) return Base::OnDrag(touch);
  carried_->localPosition = vec3(touch.On(*carried_->Parent()), 0);
}
void CostumeList::OnUp(const Touch& touch) {
  const bool isDropped = carriedCell_ && touch.phase == Touch::Ended && target_->Area().Contains(touch.On(*target_));
  const CostumeEntry entry = entry_;
  const CostumeEntry* const tapped = GetDataByCell(pressed_);
  if (!carriedCell_ && touch.phase == Touch::Ended && tapped && tapped->CanBeWorn()) {
    ShowWay();
    Tapped();
  }
  PutDown();
  Base::OnUp(touch);
  if (isDropped) Dropped(entry);
}
// A tap does not put a costume on: it swings to the left, where it can be pulled.
void CostumeList::ShowWay() {
  const Ref<GameObject> picture = pressed_->picture->Object();
  way_.Complete();
  way_ = Animate(picture, picture->localPosition, picture->localPosition - vec3(32, 0, 0), 0.18f, Ease::OutCubic);
  way_.Loop(2, true);
}
void CostumeList::PutDown() {
  if (carriedCell_) std::exchange(carriedCell_, nullptr)->SetSelecting(false);
  if (carried_) carried_->SetActive(false);
  pressed_ = nullptr;
}
}  // namespace Live
