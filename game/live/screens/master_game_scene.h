// The scene of a live: what stands behind the notes, the notes, the numbers of who plays, and the dialogs that lead on.
#pragma once

#include "game/live/in_game_core.h"
#include "game/live/notes/picture/fever_aura.h"
#include "game/live/notes/picture/note_field.h"
#include "game/live/notes/picture/note_sounds.h"
#include "game/live/screens/dialogs/dialog_manager.h"
#include "game/live/screens/effect_game_clear.h"
#include "game/live/screens/effect_music_title.h"
#include "game/live/screens/gameover.h"
#include "game/live/screens/hud/in_game_ui_manager.h"
#include "game/live/screens/live_loading.h"
#include "game/stage/concert.h"

namespace Live::InGame {
class MasterGameScene : public Component {
  FIELDS_OF(MasterGameScene, Component, camera_, cover_, loading_, shade_, field_, aura_, sounds_, board_, musicTitle_,
            gameClear_, pause_, dialogs_)

 public:
  void Awake() override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;
  void OnApplicationQuit() override;

 private:
  Task PrepareScene();
  void Greet() const;
  void Open(const InGameLiveParameter& parameter);
  void OnPauseChanged(bool isPaused);
  void OnFinished(InGameCore::Outcome outcome);
  void PrintOutcome() const;
  void PlayAgain();
  void Leave();

  Ref<InGameCore> core_;
  Ref<Concert> concert_;
  Ref<Camera> camera_;
  Ref<Image> cover_;          // before the first picture
  Ref<LiveLoading> loading_;  // none any more when the song is played again
  Ref<Image> shade_;          // between the stage and the notes
  Ref<NoteField> field_;
  Ref<FeverAura> aura_;
  Ref<NoteSounds> sounds_;
  Ref<InGameUIManager> board_;
  Ref<EffectMusicTitle> musicTitle_;
  Ref<EffectGameClear> gameClear_;
  Ref<Button> pause_;
  Ref<DialogManager> dialogs_;
  Ref<Gameover> gameover_;

  struct NoteOutcome {
    double time = 0;
    std::string judgement;
    double offset = 0;  // seconds; below 0: early
    FIELDS(NoteOutcome, time, judgement, offset)
  };
  std::vector<NoteOutcome> outcomes_;
};
}  // namespace Live::InGame
