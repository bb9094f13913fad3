// What skills do just now: a sign for each kind, the newest first.
#pragma once

#include <array>

#include "engine/canvas.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class SkillIcons : public Component {
  FIELDS_OF(SkillIcons, Component, icon_)

 public:
  static Ref<Sprite> SignOf(const UnitSkill& skill);  // none: it has none

  void Follow(MusicGameManager& game);

  void Awake() override;
  void LateUpdate() override;

 private:
  void AddIcon(const UnitSkill& skill);
  void RemoveIcon(const UnitSkill& skill);

  Ref<Image> icon_;  // all others are like it
  struct Icon {
    Ref<Image> image;
    int users = 0;   // skills that do this
    int number = 0;  // the newest has the highest
    float size = 0;
  };
  std::array<Icon, 9> icons_;  // by SkillIconType
  int last_ = 0;               // number
};
}  // namespace Live::InGame
