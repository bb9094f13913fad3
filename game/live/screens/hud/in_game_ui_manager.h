// What a live tells who plays it: score, combo, life, fever, and what skills do. In a music video only its words.
#pragma once

#include "game/live/screens/hud/combo_counter.h"
#include "game/live/screens/hud/fail_aura.h"
#include "game/live/screens/hud/fever_gauge.h"
#include "game/live/screens/hud/hp_gauge.h"
#include "game/live/screens/hud/lyrics.h"
#include "game/live/screens/hud/score_gauge.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/live/screens/hud/skill_panel.h"

namespace Live::InGame {
class InGameUIManager : public Component {
  FIELDS_OF(InGameUIManager, Component, parts_, comboCounter_, hpGauge_, scoreGauge_, feverGauge_, skillIcons_,
            skillPanel_, failAura_, lyrics_)

 public:
  void Follow(MusicGameManager& game, ScoreEngine& stage);
  // Before each play, once its notes are there: loads what the unit's skills will show. All is seen until the song
  // ends.
  Task Reset();

  void LateUpdate() override;

 private:
  Ref<const MusicGameManager> game_;
  Ref<Group> parts_;  // all but the words
  Ref<ComboCounter> comboCounter_;
  Ref<HpGauge> hpGauge_;
  Ref<ScoreGauge> scoreGauge_;
  Ref<FeverGauge> feverGauge_;
  Ref<SkillIcons> skillIcons_;
  Ref<SkillPanel> skillPanel_;
  Ref<FailAura> failAura_;
  Ref<Lyrics> lyrics_;
};
}  // namespace Live::InGame
