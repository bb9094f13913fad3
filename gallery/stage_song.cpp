// Plays a song on the stage again and again, without notes.
#include <cstdlib>

#include "engine/camera.h"
#include "engine/program.h"
#include "engine/tween.h"
#include "game/data/session/server_host.h"
#include "game/live/data/data_sources.h"
#include "game/sound/sound_system.h"
#include "game/stage/concert.h"

namespace Gallery {
using namespace engine;
using Live::SoundSystem;

class StageSong : public Component, public Live::ServerHost {
  FIELDS_OF(StageSong, Component, song_, dance_, camera_, cover_)

 public:
  static constexpr int frameOrder = Live::Concert::frameOrder - 1;  // the concert reads seconds_ in the same frame

  void Awake() override {
    director_.IsAppealMotionExecute = [] { return true; };
    SoundSystem::Manager()->StopBgm(0.5f);
  }
  void Start() override {
    seconds_ = start_ = std::atof(Program::Option("from").value_or("0").c_str());
    StartTask(Play());
  }
  void Update() override {
    if (!complex_) return;
    isHeard_ |= SoundSystem::Manager()->ElapsedTimeBgm() > 0;
    const double before = std::exchange(seconds_, isHeard_ ? Now.music : start_);
    if (seconds_ < before || seconds_ > before + 0.1) director_.Play(complex_, seconds_);
    else director_.Update(seconds_);
  }
  void OnDestroy() override {
    if (const auto sounds = SoundSystem::Manager()) sounds->StopBgm(0.3f);
  }

 private:
  Task Play() {
    Answer<bool> isThere;
    Connect(this, isThere);
    co_await isThere;
    const Ref<Live::Concert> concert = Object()->Get<Live::Concert>();
    co_await concert->LoadCharacters(dance_);
    complex_ = Live::DataSources::LoadBuiltInComplex({.danceId = dance_});
    concert->Follow(director_, [this] { return seconds_; });
    director_.Play(complex_, start_);
    Program::CountSeconds(0);
    if (Program::Option("from")) {  // without fading in
      cover_->Object()->SetActive(false);
    } else {
      for (const Ref<GameObject>& root : Object()->GetScene()->Roots()) co_await DrawAhead(root, camera_->target);
      Animate(cover_, cover_->color.a, 0, 0.8f);
    }
    while (true) {
      isHeard_ = false;
      SoundSystem::Manager()->isMusicVideo = true;
      SoundSystem::Manager()->PlayDance(song_, float(start_));
      co_await Until([] { return SoundSystem::Manager()->GetStatusBgm() == SoundSource::Ended; });
      start_ = 0;
      co_await Seconds(2);
    }
  }
  std::string song_;
  int dance_ = 1;
  Ref<Camera> camera_;
  Ref<Image> cover_;  // hides the stage until it is ready
  Live::InGame::ScoreEngine director_;
  std::shared_ptr<const Live::Complex> complex_;
  double start_ = 0, seconds_ = 0;
  bool isHeard_ = false;
};
REGISTER(StageSong)
}  // namespace Gallery
