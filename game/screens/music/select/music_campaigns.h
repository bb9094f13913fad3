// The campaigns that apply to a song, each with the time that is left.
#pragma once

#include "engine/text.h"
#include "game/data/player/music_player_data.h"
#include "game/ui/effects/rise.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class MusicCampaignBanner : public Component {
  FIELDS_OF(MusicCampaignBanner, Component, bannerImage_, timerText_)

 public:
  struct Data {
    int BannerId = 0;
    int64_t EndTime = 0;
    bool operator==(const Data&) const = default;
  };
  void Active(const Data& data);
  void Deactive();
  static std::string GetBannerTimeText(int seconds);

  void Update() override;

 private:
  Ref<VX::VX_ImageCustom> bannerImage_;
  Ref<Text> timerText_;
  Data data_;
  int64_t shownTime_ = 0;
};

class MusicCampaignControl : public Component {
  FIELDS_OF(MusicCampaignControl, Component, campaignBanners_)

 public:
  void UpdateInfo(const MusicPlayerData* music);
  static std::vector<MusicCampaignBanner::Data> BannersFor(const MusicPlayerData& music);

 private:
  std::vector<Ref<MusicCampaignBanner>> campaignBanners_;
};
}  // namespace Live
