// Leads the characters through a live: dance, appeal, slips and what follows the song. Their motions keep the time of
// the song, and their faces and mouths follow its keys. While this component is disabled, they move by themselves.
#pragma once

#include <unordered_map>

#include "engine/camera.h"
#include "game/characters/character_manager.h"
#include "game/live/stage_moment.h"

namespace Live {
class SongDancers : public Component, public InGame::IFollowsSong {
  FIELDS_OF(SongDancers, Component)

 public:
  static constexpr int frameOrder = FrameOrder::musicMotion;
  Task Prepare(std::shared_ptr<const Complex> song) override;
  void Begin(const InGame::Performance& now) override;
  void Obey(const StageEvent& event) override;
  void ShowFace(const Facial& key) override;
  void MoveMouth(const LipSync& key) override;
  void SetPause(bool isPaused);  // also of their hair
  void Update() override;
  void OnDestroy() override { SetPause(false); }

 private:
  Task LoadWorn(int attribute);
  void ShowMicrophone(const StageEvent& event);
  void ShowResult(const InGame::Performance& now);
  void Act(const ResultEvent& event);
  void LookAsTold(EyeController& eyes, const Facial& key);
  double TimeOf(const CharacterUnit& unit);
  double RepeatedTime(double since, float length);
  void Cheer();

  Ref<CharacterManager> manager_;
  Ref<Camera> camera_;
  std::unordered_map<std::string, Ref<GameObject>> gazes_;  // targets of the eyes, which the keys of faces name
  std::shared_ptr<const Complex> worn_;                     // the keys for what they wear
  int danceId_ = 0;
  bool isPaused_ = false;
  bool isActing_ = false;  // a key of the result has started a motion of the centre
  float repeatsFrom_ = 0;  // seconds in the motion of a good result; 0: it ends
  int repeats_ = 0;        // how often it has begun again
  float rested_ = 0;       // seconds since the song was last heard
};
}  // namespace Live
