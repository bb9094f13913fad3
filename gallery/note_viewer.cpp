// The notes of a song by themselves, which play themselves, again and again. Fingers may help.
#include "gallery/stage_song.h"
#include "game/data/session/player_data.h"
#include "game/live/in_game_core.h"
#include "game/live/notes/in_game_master_utility.h"
#include "game/live/notes/picture/note_field.h"
#include "game/live/notes/picture/note_sounds.h"
#include "game/live/screens/assembly/download_manager.h"
#include "game/live/screens/visit.h"

namespace Gallery {
using namespace Live;
using InGame::InGameCore;

class NoteViewer : public Component {
  FIELDS_OF(NoteViewer, Component, song_, field_, sounds_)

 public:
  void Start() override {
    field_->Follow(InGameCore::Instance()->musicGame);
    sounds_->Follow(InGameCore::Instance()->musicGame);
    Object()->Add<InGame::Visit>()->Prepare(song_, [this](const InGameLiveParameter& live, bool isReady) {
      if (isReady && live.UnitData.UnitNo) StartTask(Play(live));
    });
  }
  void OnDestroy() override { InGameCore::RemoveInstance(); }

 private:
  Task Play(InGameLiveParameter live) {
    co_await InGame::DownloadManager::Download(live, false, this);
    if (!InGame::DownloadManager::IsPlayable(live)) co_return;
    const Ref<InGameCore> core = InGameCore::Instance();
    Session<InGameLiveParameter>() = live;
    core->game = InGame::InGameMasterUtility::GetGameParameter(live, Player().CardList);
    core->game.notes.isAutoPlay = true;
    core->scoreEngine.isFlat = true;  // there is no stage
    co_await core->Load();
    if (startOfSong) StartTask(Seek());
    while (core->game.complex) {
      core->Begin();
      co_await core->Play();
    }
  }
  Task Seek() {
    co_await Until([] { return InGameCore::Instance()->scoreTime.ElapsedTime() > 0; });
    InGameCore::Instance()->Seek(*startOfSong);
  }

  std::string song_ = "lemon_line_hard";
  Ref<InGame::NoteField> field_;
  Ref<InGame::NoteSounds> sounds_;
};
REGISTER(NoteViewer)
}  // namespace Gallery
