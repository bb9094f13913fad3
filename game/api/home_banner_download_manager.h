// Downloads the pictures of the home screen's banners before its news begin:
//
//   const auto picture = Files::Read(HomeBannerDownloadManager::FileOf(banner.ImageUrl));
//
// Banners without a picture leave the session's list.
#pragma once

#include "game/framework/singleton.h"

namespace Live {
class HomeBannerDownloadManager final : public VX::SingletonBehaviour<HomeBannerDownloadManager> {
 public:
  void StartTask();  // loads missing banners; afterwards the event "LIVE/Home/StartInformation" is raised
  static std::string FileOf(const std::string& imageUrl);

 private:
  Task ExecuteTask();
  Task Download(std::string imageUrl);

  bool isDownloading_ = false;
};
}  // namespace Live
