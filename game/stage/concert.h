// A song on the stage. In a live, where others play it, this only tells everybody which moment of it to show.
#pragma once

#include "engine/canvas.h"
#include "engine/world.h"
#include "game/live/score_engine.h"

namespace Live {
using namespace engine;
using Live::InGame::ScoreEngine;

class Concert : public Component {
  FIELDS_OF(Concert, Component, song_, dance_, camera_, cover_, fade_, flash_)

 public:
  static constexpr int frameOrder = -100;
  void Awake() override;
  void Start() override { StartTask(Play()); }
  void Update() override;
  void OnDestroy() override;

 private:
  Task Play();
  void Rest(bool isPaused);
  std::string song_;  // none: a live plays it
  int dance_ = 1;
  Ref<Camera> camera_;
  Color flash_ = kWhite;     // between dance and appeal
  Ref<Image> cover_, fade_;  // before the first picture; while appeals come and go, behind the notes
  Own<ScoreEngine> director_;
  std::shared_ptr<const Live::Complex> complex_;
  float from_ = 0;
  bool isHeard_ = false;
  double since_ = 0;  // when they began with what they do now
};
}  // namespace Live
