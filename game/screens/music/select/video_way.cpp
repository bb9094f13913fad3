// A button that leads to the choice of songs shows their music videos there, beginning with the song that was seen
// last.
#include "engine/button.h"
#include "game/data/master/queries/songs.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"

namespace Live {
class VideoWay : public Component {
  FIELDS_OF(VideoWay, Component)

 public:
  void Awake() override {
    Object()->Get<Button>()->Clicked.Add(this, [] {
      int& focus = DataManager::Instance()->FocusMusicSelectData.livePlayId;
      constexpr int video = int(DifficultyType::MusicVideo);
      const auto* const last = MasterDataDatabase::FetchOne<&MasterLivePlay::LivePlayId>(focus);  // none at first
      const auto* const own = last
                                  ? MasterDataDatabase::FetchOne<&MasterLivePlay::MusicId, &MasterLivePlay::Difficulty>(
                                        last->MusicId, video)
                                  : nullptr;
      const auto* const first = own ? own : MasterDataDatabase::FetchOne<&MasterLivePlay::Difficulty>(video);
      if (first) focus = first->LivePlayId;
    });
  }
};
REGISTER(VideoWay)
}  // namespace Live
