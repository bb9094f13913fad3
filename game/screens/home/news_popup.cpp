#include "game/screens/home/news_popup.h"

#include <algorithm>

#include "game/app/startup/title/news.h"
#include "game/app/startup/title/title_tools.h"
#include "game/data/assets/image_utility.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/screen_data.h"

namespace Live {
REGISTER(NewsPage)
REGISTER(NewsPages)
REGISTER(NewsPopup)

// The last digit of an id is the number of the notice; the others tell since when it holds.
static int NumberOf(const Api::HomePopupNews& news) { return news.PopupId % 10; }

void NewsPages::SetUpContents(NewsPage& page, const Api::HomePopupNews& news) {
  ImageUtility::LoadAsset(page.picture, ImageUtility::ImageType::notification, {NumberOf(news)});
  page.words->text = news.Body.substr(0, news.Body.find("\n\n"));  // the page has the rest
  page.open->Clicked.Remove(this);
  page.open->Clicked.Add(this, [this, id = news.PopupId, number = NumberOf(news)] {
    Session<FocusData>().FocusInformation = std::to_string(number);
    // This window is larger than that of the page, and comes back behind it.
    const Ref<Group> window = Object()->GetAbove<Group>();
    Animate(window, window->alpha, 0, 0.16f);
    ReadPage(NetworkSetting::InformationFocusUrl(), {}, [window] {
      if (window) Animate(window, window->alpha, 1, 0.16f);
    })->CheckMessages();
    Session<FocusData>().FocusInformation.clear();
    News::SetRead(id);
  });
}
void NewsPages::LateUpdate() {
  VX_SlideViewDataLayout::LateUpdate();
  const vec3 middle = Object()->Position();
  for (const Ref<NewsPage>& page : ContentsList()) {
    if (!page->IsActiveCell()) continue;
    const float away = std::abs(page->Object()->Position().x - middle.x) / page->ContentsSize().x;
    page->Object()->localScale = vec3(1 - 0.3f * std::min(away, 1.0f));
  }
}

void NewsPopup::Open(std::vector<Api::HomePopupNews> news) {
  pages_->isLoop = false;
  pages_->SetData(std::move(news));
  Open();
}
}  // namespace Live
