// The scene of a live: the stage, the notes over it, the numbers of the play, and the dialogs that lead on. Within the
// game it plays the live that the session has prepared. Without a login it plays a song with a visitor's unit.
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
#include "game/live/screens/live_loading.h"
#include "game/live/screens/live_report.h"
#include "game/live/screens/live_stage.h"
#include "game/live/screens/result/result_new.h"
#include "game/ui/scene/scene_base.h"

namespace Live::InGame {
class MasterGameScene : public VX::SceneBase {
  FIELDS_OF(MasterGameScene, VX::SceneBase, stage_, loading_, field_, aura_, sounds_, board_, musicTitle_, gameClear_,
            countDown_, pause_, dialogs_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveBegin() override;
  void OnActivated() override;
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void Introduce();  // the loading screen shows the live that the session has now
  void Open();
  // From the files to the way out, with as many plays as the player likes.
  Task Attend();
  Task FetchFiles();
  Task Pay();
  Task Perform();
  Task Show();
  void Greet() const;
  Task Report();
  Task ShowResult();
  Task ShowGameOver();
  Task AskForMore();
  void Leave();

  void OnBackKey();
  void Halt(bool isStill);  // isStill: without a dialog
  void OnPauseChanged(bool isPaused);
  Task GoOn();
  Task OfferMoreLife();
  bool IsMusicVideo() const { return core_->game.inGameType == InGameType::MV; }
  bool IsLesson() const { return core_->game.inGameType > InGameType::MV; }  // of the tutorial or the settings
  bool HasResult() const { return !IsMusicVideo() && core_->game.inGameType != InGameType::TestLive; }

  Ref<InGameCore> core_;
  Ref<LiveStage> stage_;
  Ref<LiveLoading> loading_;  // destroyed when the first play starts
  Ref<NoteField> field_;
  Ref<FeverAura> aura_;
  Ref<NoteSounds> sounds_;
  Ref<InGameUIManager> board_;
  Ref<EffectMusicTitle> musicTitle_;
  Ref<EffectGameClear> gameClear_;
  Ref<EffectCountDown> countDown_;
  Ref<Button> pause_;
  Ref<DialogManager> dialogs_;
  Ref<LiveReport> report_;
  Ref<Gameover> gameover_;
  TaskHandle visit_;
  std::optional<bool> goesOn_;  // whether another play follows; none: the player has not decided yet
  std::optional<Api::ResponseLivePlayFinish> counted_;  // what the server says of the last play, if it knows of it
  bool isStill_ = false;                                // true while a pause without a dialog starts
};
}  // namespace Live::InGame
