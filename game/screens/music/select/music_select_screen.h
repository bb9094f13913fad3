// The song selection: the carousel with all songs of a category, and the details of the song in the middle at the
// chosen difficulty. Its preview begins as soon as the player stops browsing.
//
// Whether a live can start is the decision of a state machine, which also opens the dialogs for what is missing. It
// receives "LIVE/MusicSelect/CheckPlayable" and answers with the state "CheckPlayable_Success" or
// "CheckPlayable_Failed". Another one, or the same, receives "LIVE/MusicSelect/UpdateSelectedMusicInfo" whenever the
// details change.
#pragma once

#include "engine/button.h"
#include "engine/machine.h"
#include "engine/text.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/app/flow/widgets/selecter_button.h"
#include "game/screens/music/chosen_live.h"
#include "game/screens/music/select/music_campaigns.h"
#include "game/screens/music/select/music_name_scroll.h"
#include "game/screens/music/select/music_select_scroll_view.h"
#include "game/screens/switch_objects.h"
#include "game/ui/digits.h"
#include "game/ui/effects/tint.h"

namespace Live {
// Selects the category of the songs, if there are several.
class MusicConditionChanger : public SelecterButtonBase<MusicCategory> {
  FIELDS_OF(MusicConditionChanger, SelecterButtonBase<MusicCategory>, conditionText_)

 protected:
  std::vector<MusicCategory> CreateDataList() override { return {MusicCategory::NONE}; }
  void OnChangedData(const MusicCategory& category) override;

 private:
  Ref<Text> conditionText_;
};

class MusicSelectScreen : public InstantBehaviour<MusicSelectScreen>, public IUIRefresh {
  FIELDS_OF(MusicSelectScreen, Component, scrollView_, musicConditionChanger_, difficultyToggles_, tabs_, heart_,
            liked_, info_, field_, tints_, energy_, item_, useStamina_, rehearsal_, speed_, team_, playButton_,
            campaigns_, checkPlayable_, updateSelectedMusicInfoFsm)

 public:
  static constexpr float previewDelay = 0.4f;  // seconds after the last change
  Ref<Machine> updateSelectedMusicInfoFsm;

  // One of the difficulties. Its texts are below its toggle.
  struct DifficultyToggle : TogglePairBase {
    DifficultyType difficulty = DifficultyType::NONE;
    FIELDS(DifficultyToggle, difficulty, toggle)
  };
  struct Info {
    Ref<MusicNameScroll> title;
    Ref<Text> credits;
    Ref<Image> attribute;
    Ref<Ui::Digits> score, combo, tempo;
    Ref<Text> next;  // the points that are missing for the next rank
    FIELDS(Info, title, credits, attribute, score, combo, tempo, next)
  };
  struct Colors {
    Color top, bottom;
    FIELDS(Colors, top, bottom)
  };

  void Initialize(std::function<void()> finishCallback);  // asks the server for the player's songs
  void Refresh() override;                                // shows the player's data as it is now
  void ExecuteCurrentMusic();                             // the player wants to play the current song
  bool IsPlayableCurrentMusic() const;
  void PrepareSong();  // hands the current song over to the next scene

  const std::shared_ptr<MusicPlayerData>& CurrentMusicPlayerData() const { return current_; }  // null: there is none
  DifficultyType CurrentDifficulty() const { return ChosenDifficulty(songs_); }
  MusicCategory CurrentMusicCondition() const;
  static LivePlayOptionMode CurrentLivePlayOptionMode() { return ChosenOption(); }
  CostRateType CurrentCostRate() const { return ChosenRate(CurrentMusicCondition()); }
  void SetCurrentCostRate(CostRateType rate);

  void Awake() override;
  void Update() override;

 private:
  void OpenCategory(MusicCategory category);
  Task Load(std::function<void()> shown);
  Task OpenEventSongs();
  void ShowTickets();
  void ShowCategories();
  int ShowTabs();  // returns the chosen one
  void ShowSongs();
  void ShowNews();
  bool Belongs(const MusicSelectData& song, int tab) const;
  bool IsVideo() const;  // the current song is played as a music video
  void OnFocused();
  void UpdateSelectedMusicInfo();
  void ShowPlayButton();  // tells that a song has to be downloaded first
  void ShowNextRank();
  void ShowCost();
  void PlayPreview();
  void ChangeNextScene();

  Ref<MusicSelectScrollView> scrollView_;
  Ref<MusicConditionChanger> musicConditionChanger_;
  std::vector<DifficultyToggle> difficultyToggles_;
  std::vector<Ref<Toggle>> tabs_;  // all songs, then one for each attribute
  Ref<Toggle> heart_, liked_;      // the heart of the current song, and the tab of the liked songs
  Info info_;
  Ref<Ui::Tint> field_;
  std::vector<Colors> tints_;  // of the background, for each attribute
  Ref<Image> energy_;
  Ref<VX::VX_ImageCustom> item_;  // of the event, which its songs cost
  Ref<Text> useStamina_;
  Ref<Toggle> rehearsal_;
  Ref<Button> speed_, team_, playButton_;  // speed: of the notes
  Ref<MusicCampaignControl> campaigns_;
  Ref<Machine> checkPlayable_;

  ChoiceRow<SongTab> attributes_;
  ChoiceRow<SongDifficulty> difficulties_;
  std::vector<MusicSelectData> songs_;  // of all categories
  std::shared_ptr<MusicPlayerData> current_;
  std::optional<float> untilPreview_;  // seconds; empty until the first song is shown
  TaskHandle loading_, checking_;
};
}  // namespace Live
