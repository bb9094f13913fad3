// The background that several pages share. It stays while one page takes the place of the next, and only its colors
// change: from those of the page before to those of the new one. Each page has them in its field.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/ui/effects/tint.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CommonBackGround : public UIInstantBehaviour<CommonBackGround> {
  FIELDS_OF(CommonBackGround, UIInstantBehaviour<CommonBackGround>, tint_, image_)

 public:
  std::string Key() const { return image_->SpriteCustom().assetKey; }  // of a picture on it; empty: there is none
  void SetKey(const std::string& key);

  void Leave(const Ref<GameObject>& page);                  // notes its colors
  void Enter(const Ref<GameObject>& page, bool isCovered);  // stands in the place of its field
  void Refresh() override {}                                // it always shows the present colors
  void Update() override;

 private:
  Ref<Ui::Tint> tint_;
  Ref<VX::VX_ImageCustom> image_;
  Ref<Ui::Tint> field_;  // of the page; hidden
  Color before_ = kWhite, beforeBottom_ = kWhite;
  float share_ = 1;  // of the way to the colors of the page
  Tween change_;
};
}  // namespace Live
