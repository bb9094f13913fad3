// The dialogs about a song: its makers and its words, the targets of a difficulty, and the reward of one of them.
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "engine/stroke.h"
#include "engine/text.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/player/play_targets.h"
#include "game/ui/digits.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// The cover, the name and the signs of a song, on several screens.
class SongHead : public Component {
  FIELDS_OF(SongHead, Component, jacket_, attribute_, name_, difficulty_, maker_)

 public:
  void Show(const MusicPlayerData& music);

 private:
  Ref<VX::VX_ImageCustom> jacket_;
  Ref<Image> attribute_;
  Ref<Text> name_;
  Ref<GameObject> difficulty_;  // has an object for each difficulty, named after it, with a text for the level
  Ref<Text> maker_;
};

// A line of the lyrics. The translation is empty where the words are in the player's language.
struct LyricLine {
  std::string words, translation;
  std::string singers = {};  // the numbers of the idols, like "13"; empty if it is unknown
};
class LyricCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(LyricCell, VX_ScrollViewCellBase, words, translation, sung, singers)

 public:
  Ref<Text> words, translation;
  Ref<GameObject> sung;                  // behind the line that the preview sings
  std::vector<Ref<GameObject>> singers;  // the lines of the five; those of the singers are below the words
};
class LyricView : public VX::VX_ScrollViewBase<LyricCell, LyricLine> {
  FIELDS_OF(LyricView, VX_ScrollViewBase)

 public:
  void Mark(int line);  // -1: none

 private:
  void SetTheContents(LyricCell& cell, int index, const LyricLine& line) override;
  int sung_ = -1;
};

class MusicInformationPopup : public LIVE_PopupBase {
  FIELDS_OF(MusicInformationPopup, LIVE_PopupBase, jacketImage_, attribute_, musicNameText_, writer_, composer_,
            arrangement_, singer_, lyrics_)

 public:
  using LIVE_PopupBase::Open;
  void Open(int musicId);
  void Update() override;
  static std::vector<LyricLine> LinesOf(const std::string& lyrics);

 private:
  Ref<VX::VX_ImageCustom> jacketImage_;
  Ref<Image> attribute_;
  Ref<Text> musicNameText_, writer_, composer_, arrangement_, singer_;
  Ref<LyricView> lyrics_;

  struct Moment {
    double time;  // seconds of the song
    int line;     // -1: nobody sings
  };
  static void FindSingers(const MasterMusic& song, std::vector<LyricLine>& lines);
  void FindMoments(const MasterMusic& song);
  std::vector<Moment> moments_;  // empty while the files of the song are missing
  std::string cue_;              // of the song
};

// One target: a medal with the letter of its rank, on a line that climbs to the highest one.
class MusicPlayTargetCell : public Component {
  FIELDS_OF(MusicPlayTargetCell, Component, rank, medal, letter, clearObject, neededText)

 public:
  LivePlayTargetRank rank = LivePlayTargetRank::NONE;
  Ref<Plate> medal;
  Ref<Image> letter;
  Ref<GameObject> clearObject;
  Ref<Text> neededText;  // the value that it needs
};

class MusicPlayTargetListPopup : public LIVE_PopupBase {
  FIELDS_OF(MusicPlayTargetListPopup, LIVE_PopupBase, song_, playTargetInfoGroups_)

 public:
  struct PlayTargetInfoGroup {
    LivePlayTargetCategory category = LivePlayTargetCategory::NONE;
    Ref<Ui::Digits> progress;
    Ref<Stroke> way;  // is drawn as far as the player has come
    std::vector<Ref<MusicPlayTargetCell>> cells;
    FIELDS(PlayTargetInfoGroup, category, progress, way, cells)
  };
  using LIVE_PopupBase::Open;
  void Open(int livePlayId);

 private:
  void Show(const PlayTargetInfoGroup& group);

  Ref<SongHead> song_;
  std::vector<PlayTargetInfoGroup> playTargetInfoGroups_;
  std::shared_ptr<MusicPlayerData> music_;
};

class MusicPlayTargetDetailPopup : public LIVE_PopupBase {
  FIELDS_OF(MusicPlayTargetDetailPopup, LIVE_PopupBase, medal_, letter_, target_, rewardImage_, rewardText_, missing_)

 public:
  using LIVE_PopupBase::Open;
  void Open(const MusicPlayerData& music, LivePlayTargetCategory category, LivePlayTargetRank rank);

 private:
  Ref<Plate> medal_;
  Ref<Image> letter_;
  Ref<Text> target_;
  Ref<VX::VX_ImageCustom> rewardImage_;
  Ref<Text> rewardText_, missing_;
};
}  // namespace Live
