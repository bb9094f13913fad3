// The panel of a skill that starts: its card and its name fly in from the right. Several panels show one by one.
#pragma once

#include "engine/text.h"
#include "game/live/notes/music_game_manager.h"
#include "game/sound/sound_source_cue.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
class SkillPanel : public Component {
  FIELDS_OF(SkillPanel, Component, panel_)

 public:
  void Follow(MusicGameManager& game);
  // Makes the panels of all skills before the song, so that nothing loads during it.
  Task Preload();
  Event<int> Shown;  // the id of the card whose panel appears

  void Awake() override;
  void LateUpdate() override;

 private:
  struct Panel {
    explicit Panel(Ref<GameObject> object);
    void Fill(const UnitSkill& skill);
    Ref<GameObject> object;
    Ref<Plate> rim;
    Ref<VX::VX_ImageCustom> face;
    Ref<Text> name;
    Ref<Image> sign;
    std::string voice;
    int cardId = 0;
  };
  void OnStarted(const UnitSkill& skill);
  void ToStart();
  static void Place(Panel& panel, float share);

  Ref<const MusicGameManager> game_;
  Ref<GameObject> panel_;  // the template of all panels
  std::vector<Panel> panels_;
  std::vector<size_t> waiting_;  // indices of panels; the first one is on the screen
  double startTime_ = 0;
  bool isWarmingUp_ = false;
  Ref<SoundSourceCue> voice_;
};
}  // namespace Live::InGame
