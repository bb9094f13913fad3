// Films the dancers after the live, one at a time, before the field of the result or the curtain of a game over. They
// still show how the live went. Everything else of the live is hidden meanwhile. In 2D mode there are pictures of them.
#pragma once

#include "engine/camera.h"
#include "engine/canvas.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/stage/render/smooth_picture.h"
#include "game/stage/song_dancers.h"

namespace Live::InGame {
using namespace engine;

class ResultStage : public Component {
  FIELDS_OF(ResultStage, Component, field_, camera_, picture_)

 public:
  enum Shot { Whole, Near, Consoling };  // her place in the picture, her size, and her motion
  void Open(const GameObject& live, const InGameLiveParameter& parameter, bool isGood);
  void Close();                      // shows the live again
  void Film(int member, Shot shot);  // the index in the unit; the first one is the leader. Again, she goes on
  void Hide();

  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override { Close(); }

 private:
  struct Frame {
    float x, y;    // her place on the page, and the height in meters of the middle of the picture
    float height;  // of the picture, in meters
  };
  void Appear();
  Task Act(bool greets);
  Ref<Camera> field_;  // shows the background behind her
  Ref<Camera> camera_;
  SmoothPicture smooth_;
  Ref<Image> picture_;

  std::vector<int> persons_;  // by member
  std::vector<Ref<Component>> hidden_;
  Ref<SongDancers> dancers_;  // of the live; none: there are pictures of them
  Ref<CharacterUnit> filmed_;
  std::optional<std::pair<int, Shot>> now_;  // the member, and how she is filmed
  bool isGood_ = false;
  Frame frame_{};
  vec3 stand_{0};             // the camera follows her slowly
  bool hasAppeared_ = false;  // and begins where she is
  TaskHandle acting_;
};
}  // namespace Live::InGame
