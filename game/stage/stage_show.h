// Builds the stage of a song, and runs its lights, screens and confetti.
#pragma once

#include "game/frame_order.h"
#include "game/live/stage_moment.h"
#include "game/stage/effects/audience.h"
#include "game/stage/effects/lamp.h"
#include "game/timeline/timeline_data.h"

namespace Live {
struct ScreenEvent {
  int backScreenIndex = 0, waitFrame = 6, totalPattern = 32;
  std::string backscreenTextureName;
  FIELDS(ScreenEvent, backScreenIndex, waitFrame, totalPattern, backscreenTextureName)
};

class StageShow : public Component, public InGame::IFollowsSong {
  FIELDS_OF(StageShow, Component, songs_, confetti_, tapes_, bright)

 public:
  static constexpr int lateOrder = FrameOrder::stageShow;
  float bright = 1;  // lower values make notes and dancers stand out
  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override { SetTint({}); }
  void FollowSong(Ref<InGame::StageMoment> song) override;

 private:
  struct Screen {
    Ref<MeshRenderer> renderer;
    Ref<Texture> film;
    double start = 0;
    int framesPerCell = 6, cells = 32;
  };
  struct Tint {
    Color near{1}, far{1};
  };
  void Open(const Complex& opened);
  void Build();
  void ShowPerformance(const InGame::Performance& now);
  void Apply(const StageEvent& event);
  void ApplyToScreen(const ScreenEvent& event, double seconds);
  void MoveWithoutMusic();
  void FadeTint(double seconds);
  static void SetTint(const Tint& tint);
  void ShowFilm(Screen& screen, double seconds);

  struct StageOfSong {
    std::string stage;  // the template, and the text with its marks
    float beatsPerMinute = 120;
    FIELDS(StageOfSong, stage, beatsPerMinute)
  };
  std::vector<StageOfSong> songs_;  // by the numbers of their dances, from 1
  Ref<Particles> confetti_;
  std::vector<Ref<Particles>> tapes_;

  Ref<InGame::StageMoment> song_;
  const StageOfSong* stageOfSong_ = nullptr;  // none: the stage is still empty
  Ref<GameObject> stage_, appeal_;
  std::vector<Lamp> lamps_;
  Ref<Audience> audience_;
  std::vector<Screen> screens_;
  std::vector<Ref<Pavorine::TimelineData>> timelines_;  // of the stage itself: running lights, flags in the wind
  std::vector<Ref<GameObject>> dancers_;                // by places
  std::vector<std::pair<std::string, Ref<Texture>>> films_;
  Tint from_, tint_, to_;
  double tintStart_ = 0;
  float tintDuration_ = 0;
  float extraBeats_ = 0;  // beats by which the audience is ahead of the song
};
}  // namespace Live
