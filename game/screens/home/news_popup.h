// News that the player has not seen yet, side by side. Each has a picture, which bears its heading.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/data/home_news.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/ui/lists/slide_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class NewsPage : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(NewsPage, VX_SlideViewContentsBase, picture, words, open)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Text> words;
  Ref<Button> open;
  vec2 ContentsSize() const override { return vec2(630, 0); }  // neighbours are smaller
};

class NewsPages : public VX::VX_SlideViewDataLayout<NewsPage, Api::HomePopupNews> {
  FIELDS_OF(NewsPages, VX_SlideViewDataLayout)

 public:
  void LateUpdate() override;

 private:
  void SetUpContents(NewsPage& page, const Api::HomePopupNews& news) override;
};

class NewsPopup : public LIVE_PopupBase {
  FIELDS_OF(NewsPopup, LIVE_PopupBase, pages_)

 public:
  using LIVE_PopupBase::Open;
  void Open(std::vector<Api::HomePopupNews> news);

 private:
  Ref<NewsPages> pages_;
};
}  // namespace Live
