// The stage under the hand of a timeline editor, which tells what to play and where. See
// game/devtools/preview_server.h.
#include <deque>

#include "engine/image.h"
#include "engine/program.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/session/server_host.h"
#include "game/devtools/preview_server.h"
#include "game/devtools/preview_timeline.h"
#include "game/live/data/data_sources.h"
#include "game/sound/sound_system.h"
#include "game/stage/concert.h"

namespace Gallery {
using namespace engine;
using Live::SoundSystem;
using Live::ToolMessage;

class Preview : public Component, public Live::ServerHost {
  FIELDS_OF(Preview, Component, dance_, cover_)

 public:
  static constexpr int frameOrder = Live::Concert::frameOrder - 1;  // the concert reads seconds_ in the same frame

  void Awake() override {
    director_.IsAppealMotionExecute = [] { return true; };
    SoundSystem::Manager()->StopBgm(0.5f);
  }
  void Start() override {
    StartTask([this]() -> Task {
      Answer<bool> isThere;
      BringUpToDate(this, isThere);
      co_await isThere;
      co_await LoadDance(dance_);
      Object()->Get<Live::Concert>()->Follow(director_, [this] { return seconds_; });
      ShowMoment(0);
      server_.emplace();
      cover_->SetActive(false);
      Program::CountSeconds(0);
    });
  }
  void Update() override {
    if (!server_) return;
    for (ToolMessage& message : server_->Take()) messages_.push_back(std::move(message));
    for (; !messages_.empty() && !isLoading_; messages_.pop_front()) Obey(messages_.front());
    if (isLoading_) return;
    if (isPlaying_ && SoundSystem::Manager()->ElapsedTimeBgm() > 0) director_.Update(seconds_ = Now.music);
    // A moment that was asked for while the song played is shown when it stops.
    if (!isPlaying_ && moment_) ShowMoment(*std::exchange(moment_, {}));
    server_->elapsedTime = float(seconds_);
  }
  void OnDestroy() override { Stop(); }

 private:
  Task LoadDance(int dance) {
    const Raised loading(isLoading_);
    const Ref<Live::Concert> concert = Object()->Get<Live::Concert>();
    if (song_) concert->CleanupCharacters();
    co_await concert->LoadCharacters(dance);
    song_ = Live::DataSources::LoadBuiltInComplex({.danceId = dance});
    complex_ = song_;
    dance_ = dance;
  }
  void Obey(const ToolMessage& message) {
    const std::string& word = message.message;
    if (word == "TOOL_SEEK") moment_ = message.time;
    else if (word == "TOOL_PLAY" || word == "TOOL_STOP") {
      if (!message.jsonData.empty()) TakeTimeline(message.jsonData);
      if (isPlaying_) Stop();
      else Play(message.time);
    } else {
      if (word == "FORMATION" || word == "TL_RELOAD") position_ = message.formation;
      if (word == "TL_RELOAD" || word == "NOT_LOAD_LIPSYNC") hasNoMouths_ = message.isNotLoadLipsync;
      if (word == "NOT_LOAD_LIPSYNC") TakeTimeline(message.jsonData);
      Stop();
      moment_ = seconds_;
      if (message.DanceId() && message.DanceId() != dance_) StartTask(LoadDance(message.DanceId()));
    }
  }
  void TakeTimeline(const std::string& text) {
    const auto changed = std::make_shared<Live::Complex>(*song_);
    if (!Live::ToolDataConverter::Replace(changed->song, text, position_)) return;
    if (hasNoMouths_) changed->song.lipSyncs.clear();
    complex_ = changed;
  }
  void Play(float from) {
    const auto* const music =
        Live::MasterDataDatabase::FetchOne<&Live::MasterMusic::DanceResource>(std::to_string(dance_));
    if (!Assert(music, "no song has the dance {0}", dance_)) return;
    ShowMoment(from);
    SoundSystem::Manager()->isMusicVideo = true;
    SoundSystem::Manager()->PlayDance(music->MusicResource, from);
    isPlaying_ = true;
  }
  void Stop() {
    if (!std::exchange(isPlaying_, false)) return;
    if (const auto sounds = SoundSystem::Manager()) sounds->StopBgm(0);
  }
  void ShowMoment(double seconds) { director_.Play(complex_, seconds_ = seconds); }

  int dance_ = 1, position_ = 1;
  bool isPlaying_ = false, isLoading_ = false, hasNoMouths_ = false;
  Ref<GameObject> cover_;  // hides the stage until it is ready
  double seconds_ = 0;
  std::optional<double> moment_;
  std::deque<ToolMessage> messages_;                     // they wait while a dance is loaded
  std::shared_ptr<const Live::Complex> song_, complex_;  // as it is, and as the editor has changed it
  Live::InGame::ScoreEngine director_;
  std::optional<Live::PreviewServer> server_;
};
REGISTER(Preview)
}  // namespace Gallery
