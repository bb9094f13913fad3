#include "game/app/flow/widgets/common_background.h"

#include "engine/canvas.h"

namespace Live {
REGISTER(CommonBackGround)

void CommonBackGround::SetKey(const std::string& key) {
  if (key.empty()) image_->SetSpriteCustom({});
  else image_->LoadAsset(key, key.substr(key.rfind('/') + 1));
}
void CommonBackGround::Leave(const Ref<GameObject>& page) {
  const Ref<Ui::Tint> field = page->GetBelow<Ui::Tint>(Search::All);
  if (!field) return;
  before_ = field->color;
  beforeBottom_ = field->bottom;
}
void CommonBackGround::Enter(const Ref<GameObject>& page, bool isCovered) {
  const Ref<Canvas> canvas = page->GetBelow<Canvas>(Search::All);
  field_ = page->GetBelow<Ui::Tint>(Search::All);
  if (!canvas || !field_) return Object()->SetActive(false);
  Object()->Get<Canvas>()->camera = canvas->camera;
  field_->Object()->SetActive(false);
  change_.Stop();
  share_ = isCovered;
  change_ = Animate(this, share_, 1, 0.28f, Ease::OutCubic);
  Update();
}
void CommonBackGround::Update() {
  if (!field_) return;
  tint_->color = Lerp(before_, field_->color, share_);
  tint_->bottom = Lerp(beforeBottom_, field_->bottom, share_);
}
}  // namespace Live
