// Moves an object and what is below it with the song of its stage. Without a song it repeats its idle motion.
#pragma once

#include "engine/animator.h"
#include "game/frame_order.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class MusicMotion : public Component, public InGame::IFollowsSong {
  FIELDS_OF(MusicMotion, Component, dance, appeal, slip, result, act, gameOver, idle)

 public:
  static constexpr int frameOrder = FrameOrder::musicMotion;
  std::string dance, appeal;  // clips, by the number of the song: "concerts/cameras/dance{0:000}"
  std::string slip;           // clips, by their own number; none: the dance goes on
  std::string result;         // clips for after a song, by their version; none: the dance goes on
  std::string act;            // clips that the keys of a result name; without it these keys mean nothing
  std::string gameOver;       // one clip; none: the dance goes on
  std::string idle;           // one clip; none: the object rests
  void Awake() override;
  void Start() override;
  void Update() override;
  void FollowSong(Ref<InGame::StageMoment> song) override;

 private:
  void Obey(const ResultEvent& event);
  float RepeatedTime(double since);
  Ref<ClipPlayer> player_;
  Ref<InGame::StageMoment> song_;
  Ref<Clip> dances_, appeals_, gameOver_;
  std::vector<Ref<Clip>> slips_, results_;
  bool isActing_ = false;  // a key of the result has started a motion
  float repeatsFrom_ = 0;  // seconds in the motion of a good result; 0: it ends
  int repeats_ = 0;        // how often it has begun again
};
}  // namespace Live
