// A window with one banner of the server's news at a time. After some seconds the next one slides in, and a tap leads
// to its subject.
#pragma once

#include "engine/assets.h"
#include "game/api/records/data/home_news.h"
#include "game/ui/lists/slide_view.h"

namespace Live {
using namespace engine;

class BannerPage : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(BannerPage, VX_SlideViewContentsBase)

 public:
  BundleUse picture, next;
};

class Banners : public VX::VX_SlideViewDataLayout<BannerPage, Api::HomeBanner> {
  FIELDS_OF(Banners, VX_SlideViewDataLayout, seconds)

 public:
  float seconds = 4;  // that a banner stays
  void Refresh();     // takes up the session's banners; without any the window is hidden
  void Update() override;
  static void Follow(const Api::HomeBanner& banner);

 private:
  void SetUpContents(BannerPage& page, const Api::HomeBanner& banner) override;
  void OnSlideStart() override { since_ = Now.time; }
  double since_ = 0;
};
}  // namespace Live
