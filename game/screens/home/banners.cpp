#include "game/screens/home/banners.h"

#include "engine/image.h"
#include "game/data/settings/region_const.h"
#include "game/data/texts/message_manager.h"

namespace Live {
REGISTER(BannerPage)
REGISTER(Banners)

void Banners::Start() {
  SetData(pictures_);
  since_ = Now.time;
  MessageManager::Instance()->Changed.Add(this, [this] { ReRender(); });
}
void Banners::Update() {
  if (Now.time - since_ < seconds) return;
  since_ = Now.time;
  SlideAfter();
}
void Banners::SetUpContents(BannerPage& page, const BannerPicture& picture) {
  page.Object()->Get<Image>()->sprite =
      RegionConst::Language() == GameConst::Language::Japanese ? picture.ja : picture.tw;
}
}  // namespace Live
