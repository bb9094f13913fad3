// The stage of a live. It builds the model of a song's stage with its lamps, screens and audience, and does what the
// song's events say. Everything on it follows the song's own clock: any moment looks the same after a pause or a seek.
#pragma once

#include <map>

#include "engine/tween.h"
#include "game/frame_order.h"
#include "game/live/stage_moment.h"
#include "game/stage/back_screen_controller.h"
#include "game/stage/effects/effect_controller.h"
#include "game/stage/effects/psyllium_controller.h"
#include "game/stage/effects/sun_shaft_controller.h"
#include "game/stage/stage_effect_animators.h"
#include "game/stage/stage_events.h"
#include "game/stage/stage_files.h"
#include "game/stage/stage_light_controller.h"
#include "game/timeline/timeline_data.h"

namespace Live {
class StageManager : public Component, public InGame::IFollowsSong {
  FIELDS_OF(StageManager, Component, effectController, appealFrame_)

 public:
  static constexpr int lateOrder = FrameOrder::stage;
  // Loads the stage of a live, or without one the stage that belongs to the dance. Call it before the song opens.
  Task DownloadStage(int stageId, int danceId);
  void Awake() override;
  Task Prepare(std::shared_ptr<const Complex> song) override;
  void Begin(const InGame::Performance& now) override;
  void Obey(const StageEvent& event) override;
  void LateUpdate() override;
  void DestroyStageObject();
  void OnDestroy() override;

  // The things on the stage.
  std::vector<Ref<StageLightController>> lightControllers;
  std::vector<Ref<BackScreenController>> backScreenControllers;  // by the index in events
  std::vector<Ref<SunShaftController>> sunShaftControllers;      // by the number in their names
  Ref<Effect::EffectController> effectController;

  // Decodes the films and the scenery of a song before its stage is there.
  static void LoadAhead(const Complex& song, Ref<Component> keeper);
  static std::vector<std::string> Keys(const Complex& song);  // of its films, its scenery and its effects

  // The functions for the events. `since` is the second of the song in which a change begins.
  void SetStageColor(const Color& near, const Color& far, float duration, int easeTypeValue, double since);
  void SetSunShaftParam(const ShaftEvent& shaft);
  void ChangeUvAnimationSpeed(int index, float speed, double since);
  void ChangeBackgroundAppeal(bool isAppeal);
  void SetBackScreen(int number);    // shows only this one, from 1 on
  Task LoadAppealStage(int number);  // the scenery of appeals, in place of that of the song

 private:
  struct Tint {
    Color near{1}, far{1};
  };
  struct Gimmick {  // a part of the stage that moves by itself: running lights, flags in the wind
    Ref<Pavorine::TimelineData> timeline;
    double time = 0, since = 0;
    float speed = 1;
    double At(double seconds) const;
  };
  void SetupStage();
  Task LoadFilm(std::string name);
  void ApplyToLight(const StageEvent& event);
  void ApplyToAudience(const SticksEvent& event, double since);
  void ApplyToScreen(const StageEvent& event);
  void ApplyToCharacters(const StageEvent& event);
  Tint TintAt(double seconds) const;

  StageFiles files_;
  int built_ = 0, appeal_ = 0;                             // the numbers of the stage that stands, and of the scenery
  Ref<GameObject> mainStage_, appealStage_, appealFrame_;  // the frame lies on the picture
  Ref<PsylliumController> audience_;
  std::vector<Gimmick> gimmicks_;
  std::vector<Ref<GameObject>> dancers_;       // by places
  std::map<std::string, Ref<Texture>> films_;  // by their names
  StageEffectAnimatorControllerManager animators_;
  Tint from_, to_;
  double tintSince_ = 0;
  float tintSeconds_ = 0;
  Ease tintEase_ = Ease::Default;
  double idle_ = 0;  // seconds by which films and audience are ahead of a song that is not heard yet
};
}  // namespace Live
