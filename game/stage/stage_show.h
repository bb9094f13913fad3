// Lights, screens, running pictures and confetti of a stage, as the song wants them.
#pragma once

#include "game/characters/dancer.h"
#include "game/live/data/complex.h"
#include "game/stage/effects/audience.h"
#include "game/stage/effects/lamp.h"

namespace Live {
struct ScreenEvent {
  int backScreenIndex = 0, waitFrame = 6, totalPattern = 32;
  std::string backscreenTextureName;
  FIELDS(ScreenEvent, backScreenIndex, waitFrame, totalPattern, backscreenTextureName)
};

class StageShow : public Component {
  FIELDS_OF(StageShow, Component, songs_, confetti_, tapes_, bright_)

 public:
  static constexpr int lateOrder = 10;  // lamps follow the dancers
  void Awake() override;
  void Start() override { dancers_ = Dancer::AllHips(); }
  void LateUpdate() override;

 private:
  struct Screen {
    Ref<MeshRenderer> renderer;
    Ref<Texture> film;
    double since = 0;
    int framesEach = 6, cells = 32;
  };
  struct Running {  // a picture that moves over its surface
    Ref<MeshRenderer> renderer;
    vec2 way{0};  // textures a second
    double speed = 1, since = 0, before = 0;
    double At(double moment) const { return before + (moment - since) * speed; }
    void Change(double to, double moment) {
      before = moment > 0 ? At(moment) : 0;
      since = moment;
      speed = to;
    }
  };
  void Open(const Live::Complex& song);
  void Build();
  void ShowFor(const Live::InGame::Performance& now);
  void Take(const Live::StageEvent& event);
  void TakeScreen(const ScreenEvent& event, double time);
  void GoOn();
  void ShowTint(double moment);
  void ShowFilm(Screen& screen, double moment);

  struct Song {
    std::string stage;  // the template, and the text with its marks
    float beatsPerMinute = 120;
    FIELDS(Song, stage, beatsPerMinute)
  };
  std::vector<Song> songs_;  // by the numbers of their dances, from 1
  Ref<Particles> confetti_;
  std::vector<Ref<Particles>> tapes_;
  float bright_ = 1;  // less: notes stand out, and so do the dancers

  const Song* song_ = nullptr;  // none: the stage is still empty
  Ref<GameObject> stage_, appeal_;
  std::vector<Lamp> lamps_;
  Ref<Audience> audience_;
  std::vector<Screen> screens_;
  std::vector<Running> running_;
  std::vector<Ref<GameObject>> dancers_;  // by places
  std::vector<std::pair<std::string, Ref<Texture>>> films_;
  struct Tint {
    Color near{1}, far{1};
  } from_, tint_, to_;
  float swung_ = 0;  // beats that the audience is ahead of the song
  double tintSince_ = 0;
  float tintSeconds_ = 0;
};
}  // namespace Live
