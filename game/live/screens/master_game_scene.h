// The scene of a live: the stage, the notes over it, the numbers of the play, and the dialogs that lead on. Within the
// game it plays what the session has prepared. Without a login it plays a song with a visitor's unit.
#pragma once

#include "game/live/in_game_core.h"
#include "game/live/notes/picture/fever_aura.h"
#include "game/live/notes/picture/note_field.h"
#include "game/live/notes/picture/note_sounds.h"
#include "game/live/screens/dialogs/dialog_manager.h"
#include "game/live/screens/effect_count_down.h"
#include "game/live/screens/effect_game_clear.h"
#include "game/live/screens/effect_music_title.h"
#include "game/live/screens/gameover.h"
#include "game/live/screens/hud/in_game_ui_manager.h"
#include "game/live/screens/in_game_2d_system.h"
#include "game/live/screens/live_loading.h"
#include "game/live/screens/result/result_new.h"
#include "game/stage/concert.h"
#include "game/stage/stage_show.h"
#include "game/ui/scene/scene_base.h"

namespace Live::InGame {
class MasterGameScene : public VX::SceneBase {
  FIELDS_OF(MasterGameScene, VX::SceneBase, concert_, flat_, camera_, cover_, loading_, shade_, field_, aura_, sounds_,
            board_, musicTitle_, gameClear_, countDown_, pause_, dialogs_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveBegin() override;
  void OnActivated() override;
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;
  void Update() override;
  void OnDestroy() override;
  void OnApplicationQuit() override;

 private:
  void Introduce();  // the loading screen shows the live that the session has now
  void Open();
  Task FetchFiles();
  Task BuildStage();
  void Describe() const;
  Task PrepareScene();
  Task ShowScene();
  void Greet() const;
  void OnBackKey();
  void OnPauseTapped();
  void OnPauseChanged(bool isPaused);
  Task GoOn();
  Task EndWithCurtain();
  Task OfferMoreLife();
  void OnFinished(StageClearType how);
  void LeadOn(StageClearType how);
  Ref<ResultNew> MakeResult();
  void SetVeil(float share);
  void PrintOutcome() const;
  void PlayAgain();
  Task Pay();
  void Play();
  void Leave();
  bool IsMusicVideo() const { return core_->game.inGameType == InGameType::MV; }
  bool HasResult() const { return !IsMusicVideo() && core_->game.inGameType != InGameType::TestLive; }

  Ref<InGameCore> core_;
  Ref<Concert> concert_;      // the stage with its dancers
  Ref<InGame2DSystem> flat_;  // replaces the stage in 2D mode
  Ref<Camera> camera_;
  Ref<Image> cover_;          // hides the stage until it is ready
  Ref<LiveLoading> loading_;  // destroyed when the first play starts
  Ref<Image> shade_;          // darkens the stage, so that notes stand out
  Ref<NoteField> field_;
  Ref<FeverAura> aura_;
  Ref<NoteSounds> sounds_;
  Ref<InGameUIManager> board_;
  Ref<EffectMusicTitle> musicTitle_;
  Ref<EffectGameClear> gameClear_;
  Ref<EffectCountDown> countDown_;
  Ref<Button> pause_;
  Ref<DialogManager> dialogs_;
  Ref<Gameover> gameover_;
  Ref<ResultNew> result_;
  float clearShade_ = 0;                    // alpha of shade_ at full brightness
  float veil_ = 1;                          // the share of it that lies on the dancers; 0 after the song
  bool isStill_ = false;                    // true while a pause without a dialog starts
  bool isBuilt_ = false, isReady_ = false;  // the dancers are there; the stage can be shown

  struct NoteOutcome {
    double time = 0;
    std::string judgement;
    double offset = 0;  // seconds; below 0: early
    FIELDS(NoteOutcome, time, judgement, offset)
  };
  std::vector<NoteOutcome> outcomes_;
};
}  // namespace Live::InGame
