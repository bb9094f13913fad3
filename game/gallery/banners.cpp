/*
 * Slides to the next banner at a fixed interval and shows the picture for the current language.
 */
#include "game/gallery/banners.h"

#include "game/ui/caption.h"

namespace Gallery {
REGISTER(BannerPage)
REGISTER(Banners)

void Banners::Start() {
  SetData(pictures_);
  since_ = Now.time;
  Ui::Words::Changed.Add(this, [this] { ReRender(); });
}
void Banners::Update() {
  if (Now.time - since_ < seconds) return;
  // Counts from now, so a long frame causes one slide, not several.
  since_ = Now.time;
  SlideAfter();
}
void Banners::SetUpContents(BannerPage& page, const BannerPicture& picture) {
  page.Object()->Get<Image>()->sprite = Ui::Words::Language() == "ja" ? picture.ja : picture.tw;
}
}  // namespace Gallery
