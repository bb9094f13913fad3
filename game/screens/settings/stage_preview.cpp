// The stage as it looks with the chosen quality and brightness.
#include <algorithm>

#include "engine/image.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
class StagePreview : public Component {
  FIELDS_OF(StagePreview, Component, isVideo_, pictures_, shade_)

 public:
  void Start() override {
    LocalDataManager::Instance()->onSavedEvent.Add(this, &StagePreview::Show);
    Show();
  }

 private:
  void Show() {
    using enum GameConst::DanceModeSpec;
    const SettingData& settings = LocalDataManager::Settings();
    const auto level = GameConst::ToChoice(isVideo_ ? settings.mvPerformanceLevel : settings.livePerformanceLevel);
    const size_t known = std::min(size_t(level == None ? Middle3D : level), pictures_.size());
    Object()->Get<Image>()->sprite = pictures_[known - 1];
    shade_->color.a = isVideo_ ? 0 : 0.8f * (1 - float(settings.liveSceneBrightness) / 100);
  }

  bool isVideo_ = false;
  std::vector<Ref<Sprite>> pictures_;  // for each quality
  Ref<Plate> shade_;
};
REGISTER(StagePreview)
}  // namespace Live
