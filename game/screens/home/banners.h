// A window with one banner at a time. After some seconds the next one slides in.
#pragma once

#include "game/ui/lists/slide_view.h"

namespace Live {
using namespace engine;

struct BannerPicture {
  Ref<Sprite> tw, ja;
  FIELDS(BannerPicture, tw, ja)
};
class BannerPage : public VX::VX_SlideViewContentsBase {};

class Banners : public VX::VX_SlideViewDataLayout<BannerPage, BannerPicture> {
  FIELDS_OF(Banners, VX_SlideViewDataLayout, pictures_, seconds)

 public:
  float seconds = 5;  // that a banner stays
  void Start() override;
  void Update() override;

 private:
  void SetUpContents(BannerPage& page, const BannerPicture& picture) override;
  void OnSlideEnd() override { since_ = Now.time; }
  std::vector<BannerPicture> pictures_;
  double since_ = 0;
};
}  // namespace Live
