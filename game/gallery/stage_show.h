// Lights, screens, running pictures and confetti of a stage, as the song wants them.
#pragma once

#include "game/gallery/audience.h"
#include "game/gallery/lamp.h"

namespace Gallery {
class StageShow : public Component {
  FIELDS_OF(StageShow, Component, keys_, marks_, stage_, confetti_, tapes_, beatsPerMinute_, firstBeat_)

 public:
  static constexpr int lateOrder = 10;  // lamps follow the dancers
  void Awake() override;
  void Start() override;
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
    float speed = 1;
    vec2 at{0};
  };
  void Take(const StageKey& key, double time, bool isNow);
  void TakeScreen(const StageKey& key, double time);
  void ShowTint(double moment);
  void ShowFilm(Screen& screen, double moment);

  std::string keys_, marks_;  // texts
  Ref<GameObject> stage_;     // the template
  Ref<Particles> confetti_;
  std::vector<Ref<Particles>> tapes_;
  float beatsPerMinute_ = 148, firstBeat_ = 0.5f;

  std::vector<SongKey> all_;
  size_t next_ = 0;
  std::vector<Lamp> lamps_;
  Ref<Audience> audience_;
  std::vector<Screen> screens_;
  std::vector<Running> running_;
  std::vector<Ref<GameObject>> dancers_;  // by places
  std::vector<std::pair<std::string, Ref<Texture>>> films_;
  struct Tint {
    Color near{1}, far{1};
  } from_, tint_, to_;
  double tintSince_ = 0;
  float tintSeconds_ = 0;
};
}  // namespace Gallery
