// The HUD of a live: score, combo, life, fever and skills. A music video only shows its lyrics.
#pragma once

#include "engine/canvas.h"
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
  // Prepares the HUD for a play whose parameters are set, and loads the pictures of the unit's skills. The HUD fades
  // out at the end of the song.
  Task Reset();
  Event<int>& SkillShown() { return skillPanel_->Shown; }

  void LateUpdate() override;

 private:
  Ref<const MusicGameManager> game_;
  Ref<Group> parts_;  // everything but the lyrics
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
